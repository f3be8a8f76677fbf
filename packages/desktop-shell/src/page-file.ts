/**
 * A file that a page holds, as a handler receives it. Only a file that the person gave to the page
 * leads to one: a path that a page writes into its message stays a text.
 */
export class PageFile {
  /** Empty for a file that was made in memory. */
  readonly path: string

  constructor(path: string) {
    this.path = path
  }
}
