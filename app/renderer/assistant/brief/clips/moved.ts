/** A list in which what stands at one place stands at another */
export const withMoved = <Each>(list: Each[], from: number, to: number): Each[] =>
  list.toSpliced(from, 1).toSpliced(to, 0, ...list.slice(from, from + 1))
