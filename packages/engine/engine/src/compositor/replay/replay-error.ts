/** A part of a display tree that the compositor refuses, rather than drawing it wrongly. */
export class DisplayTreeReplayError extends Error {
  override readonly name = 'DisplayTreeReplayError'
  readonly what: string

  constructor(what: string) {
    super(`Text piece not replayable: ${what}`)
    this.what = what
  }
}

export const typeNameOf = (value: object): string => value.constructor.name
