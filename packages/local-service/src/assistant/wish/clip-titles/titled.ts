import type { GivenName } from '../../../requests/index.ts'

/** A title that a clip gets at once */
export type GivenTitle = { projectId: string; title: string }

/** What a message calls clips */
export type Titled = {
  titles: GivenTitle[]
  /** Nobody can tell which clip is to be called so. */
  ofUnknown: string[]
  /** The clip that is to be called so is not made yet. */
  ofPlanned: GivenName[]
  /** It does nothing else. */
  isOnly: boolean
  /** They had these titles before. */
  isBack?: boolean
  /** The places of clips that are to have another title, where it doesn't name one and none can be found */
  asking?: number[]
  /** What else the clip could be called whose title was found for it */
  others?: GivenTitle[]
}
