import { type Compositor, copyFrame } from '../../compositor/index.ts'
import { describeDevice } from '../../device/index.ts'
import {
  beginLottiePass,
  createLottiePlayerCache,
  disposeLottiePlayers,
  endLottiePass,
  forgetLottieFailures,
} from '../../lottie/index.ts'
import {
  beginPicturePass,
  createPicturePasses,
  disposePicturePasses,
  endPicturePass,
} from '../../pictures/index.ts'
import {
  beginTextFontsPass,
  clearTextFontsState,
  createTextFontsState,
  endTextFontsPass,
} from '../../text/fonts/index.ts'
import { setTraceContext } from '../../trace/index.ts'
import {
  beginVideoDemandPass,
  createVideoFrameStore,
  disposeVideoFrameStore,
  dropUnneededFrames,
  endVideoDemandPass,
  forgetVideoFailures,
  type VideoDecoding,
} from '../../video/index.ts'
import { scheduleLookahead } from './lookahead.ts'
import type { CopySetting, SourceStore } from './source-store.ts'

export function createSourceStore(
  visual: () => Compositor,
  copy: CopySetting,
  decoding: VideoDecoding = 'throughput',
): SourceStore {
  setTraceContext(() => ({ device: describeDevice() }))
  return {
    video: createVideoFrameStore({
      decoding,
      copyFrame: (source, copies) => copyFrame(visual(), source, copies),
    }),
    lottie: createLottiePlayerCache(),
    text: createTextFontsState(visual),
    images: createPicturePasses(),
    visual,
    copy,
    aheads: new Map(),
    passAheads: new Set(),
    loading: {},
    itemStops: {},
    itemsScheduled: false,
    disposed: false,
    steps: new Map(),
    windows: new Map(),
    stats: {
      stepChanges: { video: 0, image: 0, lottie: 0 },
      windowChanges: { video: 0, image: 0, lottie: 0 },
    },
  }
}

/** Sources are asked for inside a pass; `now` is in milliseconds. */
export function beginSourcesPass(store: SourceStore, now: number): void {
  beginVideoDemandPass(store.video, now)
  store.passAheads.clear()
  beginLottiePass(store.lottie)
  beginTextFontsPass(store.text)
  beginPicturePass(store.images)
}

/** Lets go of what the pass did not ask for. */
export function endSourcesPass(store: SourceStore): void {
  for (const ahead of store.aheads.keys()) {
    if (!store.passAheads.has(ahead)) store.aheads.delete(ahead)
  }
  endVideoDemandPass(store.video)
  endLottiePass(store.lottie)
  endTextFontsPass(store.text)
  endPicturePass(store.images)
  scheduleLookahead(store)
}

/** For whoever asks again: what a drive or the network did not give may be there now. */
export function forgetSourceFailures({ video, lottie }: SourceStore): void {
  forgetVideoFailures(video)
  forgetLottieFailures(lottie)
}

/** Between passes, for an owner who only moves forward. */
export function forgetPassedFrames(store: SourceStore): void {
  dropUnneededFrames(store.video)
}

/** For an owner who rests: its videos leave the decoders to others, and are decoded when it goes on. */
export function restVideoSources({ video }: SourceStore, now: number): void {
  beginVideoDemandPass(video, now)
  endVideoDemandPass(video)
}

function dropVideoSources(store: SourceStore): void {
  store.aheads.clear()
  store.passAheads.clear()
  disposeVideoFrameStore(store.video)
}

/** For when the compositor that held the copies of the frames is lost. */
export function resetVideoSources(store: SourceStore): void {
  dropVideoSources(store)
  store.video = createVideoFrameStore(store.video)
}

export function disposeSources(store: SourceStore): void {
  store.disposed = true
  dropVideoSources(store)
  disposeLottiePlayers(store.lottie)
  clearTextFontsState(store.text)
  disposePicturePasses(store.images)
}
