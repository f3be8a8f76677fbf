/** A path of the API with every inserted value encoded as one component: path`media/${mediaId}`. */
export function path(pieces: TemplateStringsArray, ...values: (string | number)[]): string {
  return pieces.reduce(
    (text, piece, index) => text + encodeURIComponent(values[index - 1] ?? '') + piece,
  )
}
