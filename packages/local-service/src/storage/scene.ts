import type { Artwork } from '../artwork/artwork.ts'
import type { Footage } from '../drawing/footage.ts'
import type { Tune } from '../music/tune.ts'

/** A picture or a video of our own content, told in words that ffmpeg can draw. */
export type Scene = {
  /** Written into the picture with its time; an empty one leaves the picture plain. */
  title: string
  /** Colours of the moving background, as "#rrggbb". */
  colors: string[]
  width: number
  height: number
  /** Length of a video; a scene without one is a still picture. */
  seconds?: number
  /** The moment of the video that a still picture shows. */
  atSeconds?: number
}

/** A sound told as a formula of the time `t`, in ffmpeg's words. */
export type Sound = { formula: string; seconds: number }

/** A colour look-up table, told as ffmpeg filters over the table that changes nothing. */
export type Look = { look: string }

/** Moving light on black, to be laid over a picture. Its brightness is a formula of X, Y and T. */
export type LightOverlay = { light: string; tint: [number, number, number]; seconds: number }

export type Drawing = LightOverlay | Footage | Artwork | Scene | Tune | Sound | Look

/** What is made of the stored object with this path: its loudness over time, or the captions of its words. */
export type Derived = { peaksOf: string } | { subtitlesOf: string }

export type Drawer<Wish = Drawing> = (drawing: Wish, file: string) => Promise<void>
