/*
 * Decides what one frame contains and where it stands, and leaves the painting to drawFrame. The
 * look, the placements and the loaded background picture are held here, while the sources that are
 * on are read from the store at each draw. A new look, a store change or a resized screen video
 * goes through place() when it affects the geometry, which lays everything out afresh and draws.
 * Between such changes the frame loop calls draw() for new video frames.
 */
import type { HiddenVideoPair } from '../../../features/capture/index.ts'
import {
  assignLayoutRects,
  canvasSizeFor,
  type Orientation,
  type PixelRect,
  type SourceName,
  toPixelRect,
  toRelativeRect,
} from '../geometry/index.ts'
import {
  drawFrame,
  isTwoSourceLayout,
  NO_BACKGROUND,
  type Scene,
  stackingOf,
  videoSizeOf,
} from './draw-frame.ts'
import { runFrameLoop } from './frame-loop.ts'
import type { RecorderStore } from './recorder-state.ts'

export type Look = Pick<Scene, 'layout' | 'swapped' | 'background'>

type ComposerOptions = {
  canvas: HTMLCanvasElement
  orientation: Orientation
  store: RecorderStore
  videos: HiddenVideoPair
  closed: AbortSignal
}

export type Composer = ReturnType<typeof createComposer>

/** Keeps the canvas sized, its two sources placed, and its picture current. */
export function createComposer({ canvas, orientation, store, videos, closed }: ComposerOptions) {
  // In sRGB: the recorder would take a wider gamut's numbers for sRGB and shift every colour.
  const context = canvas.getContext('2d', { alpha: false })!
  let look: Look = { layout: 'solo_full', swapped: false, background: NO_BACKGROUND }
  const layoutRects = () =>
    assignLayoutRects(look.layout, look.swapped, canvas, videoSizeOf(videos.screen))
  let placements = layoutRects()
  let backgroundPicture: HTMLImageElement | undefined

  function sources(): Scene['sources'] {
    const { screenActive, camVisible } = store.get()
    return {
      screen: screenActive ? videos.screen : undefined,
      webcam: camVisible ? videos.webcam : undefined,
    }
  }

  function draw(): void {
    const shown = sources()
    // The page changes the layout some frames after a source has gone, and those are recorded too.
    const isAlone = isTwoSourceLayout(look.layout) && !(shown.screen && shown.webcam)
    const layout = isAlone ? 'solo_full' : look.layout
    drawFrame(context, { ...look, layout, backgroundPicture, placements, sources: shown })
  }

  // Lays out from scratch, so a position given by moveSource is lost here. The selection is
  // cleared with it, as it would outline the old place.
  function place(): void {
    placements = layoutRects()
    store.set({ selectedOverlayPx: undefined })
    draw()
  }

  function sizeCanvas(): void {
    const { videoWidth } = store.get().screenActive ? videos.screen : videos.webcam
    const size = canvasSizeFor(videoWidth, orientation)
    // Setting a canvas's width or height wipes it and resets its context even when the value is
    // the same, so an unchanged size must return early. After a real change place() repaints at
    // once.
    if (size.width < 1 || (size.width === canvas.width && size.height === canvas.height)) return
    Object.assign(canvas, size)
    place()
  }

  function loadBackground(): void {
    const { background } = look
    if (background.type !== 'image') return void (backgroundPicture = undefined)
    const picture = new Image()
    picture.onload = () => {
      // Another background may have been chosen while this one loaded; the late picture is then
      // dropped. Until a picture has loaded, the one before it stays in use.
      if (look.background !== background) return
      backgroundPicture = picture
      draw()
    }
    picture.src = background.url
  }

  let seen = store.get()
  store.subscribe(() => {
    // `seen` moves on before anything else happens: place() sets the store, which calls this
    // listener again at once, and that inner call must find no difference.
    const [before, now] = [seen, (seen = store.get())]
    if (now.streamsReady !== before.streamsReady || now.screenActive !== before.screenActive) {
      sizeCanvas()
      // Needed even when the canvas keeps its size, because sizeCanvas then returns without
      // placing anything.
      place()
    } else if (now.camVisible !== before.camVisible) {
      store.set({ selectedOverlayPx: undefined })
      draw()
    }
  })
  videos.screen.addEventListener('resize', place)
  runFrameLoop(
    context,
    videos,
    { draw, isRecording: () => store.get().phase === 'recording' },
    closed,
  )

  return {
    canvas,
    draw,
    sizeCanvas,
    setLook(next: Look): void {
      const before = look
      look = next
      if (next.background !== before.background) loadBackground()
      if (next.layout !== before.layout || next.swapped !== before.swapped) place()
      else draw()
    },
    /** The upper one first; none in a layout of one source. */
    movableSources(): { name: SourceName; rect: PixelRect }[] {
      if (!isTwoSourceLayout(look.layout)) return []
      // stackingOf gives the lower one first; negating `swapped` turns the order round, so a
      // search from the front meets the upper one first.
      return stackingOf(!look.swapped)
        .filter((name) => sources()[name])
        .map((name) => ({ name, rect: toPixelRect(placements[name], canvas) }))
    },
    moveSource(name: SourceName, rect: PixelRect): void {
      // Kept relative to the canvas, and the selection is computed back from that, so both
      // describe the same rectangle.
      placements = { ...placements, [name]: toRelativeRect(rect, canvas) }
      store.set({ selectedOverlayPx: toPixelRect(placements[name], canvas) })
      draw()
    },
  }
}
