/** What the timeline shows of media that did not open. */
export type MissingMediaMarks = {
  blank: ReadonlySet<string>
  silent: ReadonlySet<string>
  title: (itemId: string) => string | undefined
}
