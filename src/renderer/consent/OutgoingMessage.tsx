/** The window has a fixed height. Under a long summary this box shrinks and scrolls, so that the buttons stay. */
export function OutgoingMessage({ text }: { text: string }) {
  return (
    <blockquote className="mt-1 overflow-y-auto rounded-lg bg-white/6 px-2.5 py-1 text-[12px] leading-[15px]">
      <p className="wrap-anywhere line-clamp-4 whitespace-pre-wrap">{text}</p>
    </blockquote>
  );
}
