type Sliceable<Piece> = { length: number; slice(start: number, end?: number): Piece };

export function piecesOf<Piece>(input: Sliceable<Piece>, pieceLength: number): Piece[] {
  return Array.from({ length: Math.ceil(input.length / pieceLength) }, (_, index) =>
    input.slice(index * pieceLength, (index + 1) * pieceLength),
  );
}

/** Ways in which a stream might deliver `input`: in two pieces cut at every position, and in small even ones. */
export function everyCutOf<Piece>(input: Sliceable<Piece>): Piece[][] {
  const inTwo = Array.from({ length: input.length }, (_, at) => [input.slice(0, at), input.slice(at)]);
  return [...inTwo, ...[1, 2, 3, 7].map((pieceLength) => piecesOf(input, pieceLength))];
}
