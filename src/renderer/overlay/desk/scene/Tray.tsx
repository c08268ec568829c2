/**
 * Draws the finished work as one button, with a few sheets in a tray and the count below.
 */
const maximumSheets = 5;
const lowestSheetOffset = 8;
const sheetSpacing = 3;

export function Tray({ count, onOpen }: { count: number; onOpen(): void }) {
  // Seven finished tasks give five sheets, 8, 11, 14, 17 and 20 pixels from the bottom, while the
  // label still says 7.
  const sheets = Array.from({ length: Math.min(count, maximumSheets) }, (_, index) => ({
    bottom: lowestSheetOffset + index * sheetSpacing,
    rotate: index % 2 === 0 ? '-1deg' : '1.5deg',
  }));

  // Reversed, the lowest sheet is painted last and so lies in front of the others, with the tray
  // in front of them all.
  return (
    <button
      type="button"
      aria-label="Finished work"
      onClick={onOpen}
      className="group absolute top-[72%] left-[calc(50%+170px)] w-30 rounded-lg"
    >
      <span className="relative block h-13 duration-200 group-hover:-translate-y-0.5 motion-safe:transition-transform">
        {sheets.toReversed().map((placement) => (
          <span key={placement.bottom} className="desk-paper absolute left-2.5 h-7.5 w-25" style={placement} />
        ))}
        <span className="desk-tray absolute bottom-0 left-0 h-4.5 w-full" />
      </span>
      <span className="mt-2 block whitespace-nowrap font-medium text-[11.5px] text-pavu-text-secondary transition-colors group-hover:text-pavu-text-primary">
        {count > 0 ? `Finished · ${count}` : 'Nothing finished yet'}
      </span>
    </button>
  );
}
