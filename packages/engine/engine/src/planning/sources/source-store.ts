import type { Tick } from '@kavrix/editor-document'

import type { Compositor } from '../../compositor/index.ts'
import type { LottiePlayerCache } from '../../lottie/index.ts'
import type { GifLookahead, PicturePasses } from '../../pictures/index.ts'
import type { TextFontsState } from '../../text/fonts/index.ts'
import type { VideoFrameStore, VideoLookahead } from '../../video/index.ts'
import type { FramePlanner, PictureDemand } from '../plans/index.ts'

/** "drawn" copies what shows, as large as it shows and cut on a grid of pixels; "source" all. */
export type CopySetting = { size: 'drawn'; cropGrid: number } | { size: 'source' }

/** A playhead whose coming sources are prepared. Its owner moves `ticks` on, and only forwards. */
export type SourceAhead = {
  plan: FramePlanner
  ticks: Tick
  /** The caller key for the key of a demand. */
  caller: (key: string) => string
}

/** What the store prepares itself; videos and GIFs are pulled by their own stores. */
export type AheadLayer = 'lottie' | 'text' | 'shader'

export type AheadCursor = {
  video: VideoLookahead
  gif: GifLookahead
  /** How far each layer has been prepared. */
  after: Record<AheadLayer, Tick>
}

export type AheadStop = 'capacity' | 'budget' | 'end'

type ChangeCounts = Record<PictureDemand['kind'], number>

/** The sources of one preview or one export. */
export type SourceStore = {
  video: VideoFrameStore
  readonly lottie: LottiePlayerCache
  readonly text: TextFontsState
  readonly images: PicturePasses
  /** Its owner may replace the compositor. */
  readonly visual: () => Compositor
  readonly copy: CopySetting
  readonly aheads: Map<SourceAhead, AheadCursor>
  readonly passAheads: Set<SourceAhead>
  readonly loading: Partial<Record<AheadLayer, Promise<unknown>>>
  readonly itemStops: Partial<Record<AheadLayer, AheadStop>>
  itemsScheduled: boolean
  disposed: boolean
  /** The last copy step and region of each caller. */
  readonly steps: Map<string, number>
  readonly windows: Map<string, string>
  readonly stats: { stepChanges: ChangeCounts; windowChanges: ChangeCounts }
}
