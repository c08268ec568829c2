/** The window has a fixed height. Under a long summary this box gives way, by whole lines, and the buttons never do. */
export function OutgoingMessage({ text }: { text: string }) {
  return (
    <blockquote className="mt-1 flex min-h-0 rounded-lg bg-white/6 px-2.5 py-1 text-[12px] leading-[15px]">
      <p className="wrap-anywhere line-clamp-4 whitespace-pre-wrap">{text}</p>
    </blockquote>
  );
}
