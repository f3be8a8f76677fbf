const isOneStretch = (pieces: readonly Uint8Array[]): boolean =>
  pieces.every(({ buffer, byteOffset }, index) => {
    const before = pieces[index - 1]
    return !before || (before.buffer === buffer && before.byteOffset + before.length === byteOffset)
  })

/** The pieces as one. Neighbours in one memory are not copied, nor is a single piece. */
export const joinBytes = (pieces: readonly Uint8Array[]): Uint8Array => {
  const length = pieces.reduce((sum, piece) => sum + piece.length, 0)
  const [first] = pieces
  if (first && isOneStretch(pieces)) return new Uint8Array(first.buffer, first.byteOffset, length)
  const joined = new Uint8Array(length)
  let at = 0
  for (const piece of pieces) {
    joined.set(piece, at)
    at += piece.length
  }
  return joined
}
