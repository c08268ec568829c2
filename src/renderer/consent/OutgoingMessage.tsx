/** The window has a fixed height. Under a long summary this box shrinks and scrolls, so that the buttons stay. */
export function OutgoingMessage({ text }: { text: string }) {
  return (
    <blockquote className="mt-1 flex min-h-0 flex-col rounded-lg bg-white/6 py-1 text-[12px] leading-[15px]">
      <div className="overflow-y-auto px-2.5">
        <p className="wrap-anywhere line-clamp-4 whitespace-pre-wrap">{text}</p>
      </div>
    </blockquote>
  );
}
