export function RecordingDot() {
  return (
    <span className="relative size-2 shrink-0 rounded-full bg-[#ff5a6e] shadow-[0_0_8px_#ff5a6e]">
      <span className="absolute inset-0 rounded-full bg-inherit opacity-0 motion-safe:animate-[recording-halo_1.8s_ease-out_infinite]" />
    </span>
  );
}
