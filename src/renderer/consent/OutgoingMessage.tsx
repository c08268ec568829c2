/** Where the window is too low, this box shrinks and scrolls before the summary does, so that the buttons stay. */
export function OutgoingMessage({ text }: { text: string }) {
  return (
    <blockquote className="mt-1 flex min-h-6 shrink-[1000] flex-col rounded-lg bg-white/6 py-1 text-[12px] leading-[15px]">
      <div className="overflow-y-auto px-2.5">
        <p className="wrap-anywhere line-clamp-4 whitespace-pre-wrap">{text}</p>
      </div>
    </blockquote>
  );
}
