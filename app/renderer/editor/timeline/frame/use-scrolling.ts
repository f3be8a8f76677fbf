/*
 * Keeps the scroll position, the stored viewport and the scale in step with each other. Viewport
 * tracking reports what is visible, the zoom anchor corrects the scroll after a change of scale,
 * and the other hooks bring the playhead or a new item into view. A sideways wheel suspends the
 * following of the playhead through a flag in the store, which the follow hook lifts again.
 * Long-lived listeners read changing values through `timeline.current`, so they need not be
 * reinstalled on each render.
 */
import { allLayers, type Composition } from '@kavrix/editor-document'
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'

import {
  MOUNT_OVERSCAN,
  playheadSecondsOf,
  useLatestTimeline,
  useTimeline,
} from '../state/index.ts'
import { wheelZoomFactor } from '../time/index.ts'

const REPORT_MS = 100
const FOLLOW_EDGE = 0.85

/** Tells the store what is in view: rarely while scrolling, but before an empty stretch could show. */
export function useViewportTracking(onWidth: (width: number) => void): void {
  const timeline = useLatestTimeline()
  const latestOnWidth = useRef(onWidth)
  // Runs after every render, so the observer and the timer call the newest callback.
  useLayoutEffect(() => {
    latestOnWidth.current = onWidth
  })
  useLayoutEffect(() => {
    const { store } = timeline.current
    const scroller = timeline.current.scroller.current!
    let timer: ReturnType<typeof setTimeout> | undefined
    function report(): void {
      clearTimeout(timer)
      timer = undefined
      const { scrollLeft, clientWidth } = scroller
      // A hidden timeline has no width; the last viewport is kept.
      if (clientWidth <= 0) return
      latestOnWidth.current(clientWidth)
      store.setViewport(scrollLeft, clientWidth, timeline.current.pixelsPerSecond)
    }
    function onScroll(): void {
      const { viewportScrollLeft, viewportWidth } = store.getState()
      // With a view 1000 px wide and an overscan of 1, travel beyond 750 px would be reported at
      // once. Shorter travel waits for the timer, which further scrolling does not restart, so a
      // steady slow scroll is still reported.
      const travel = Math.abs(scroller.scrollLeft - viewportScrollLeft)
      if (travel > viewportWidth * MOUNT_OVERSCAN * 0.75) report()
      else timer ??= setTimeout(report, REPORT_MS)
    }
    report()
    const sizes = new ResizeObserver(report)
    sizes.observe(scroller)
    scroller.addEventListener('scroll', onScroll, { passive: true })
    return () => {
      clearTimeout(timer)
      sizes.disconnect()
      scroller.removeEventListener('scroll', onScroll)
    }
  }, [timeline])
}

/** Across a change of zoom the playhead keeps its place on screen, or else the middle of the view. */
export function useZoomAnchor(): void {
  const { host, store, scroller, pixelsPerSecond } = useTimeline()
  // Remembered, because the scroller has already been clamped when narrower content is in place.
  const before = useRef({ pixelsPerSecond, scrollLeft: 0 })
  useLayoutEffect(() => {
    const scrolled = scroller.current!
    const { pixelsPerSecond: earlier, scrollLeft } = before.current
    const width = scrolled.clientWidth
    if (earlier !== pixelsPerSecond && width > 0) {
      // With scale 50, scroll 200 and the playhead at 10 s, it stands 300 px into the view. At
      // scale 100 the scroll becomes 500 / 50 * 100 - 300 = 700, and the playhead at 1000 is again
      // 300 px in.
      const playheadX = playheadSecondsOf(host) * earlier - scrollLeft
      const anchorX = playheadX >= 0 && playheadX <= width ? playheadX : width / 2
      scrolled.scrollTo({ left: ((scrollLeft + anchorX) / earlier) * pixelsPerSecond - anchorX })
      // The position is read back because the browser limits it to the content.
      store.setViewport(scrolled.scrollLeft, width, pixelsPerSecond)
    }
    const remember = () => (before.current = { pixelsPerSecond, scrollLeft: scrolled.scrollLeft })
    remember()
    scrolled.addEventListener('scroll', remember, { passive: true })
    return () => scrolled.removeEventListener('scroll', remember)
  }, [host, store, scroller, pixelsPerSecond])
}

/**
 * Starting playback lifts any suspension. At the start or while paused, the view moves only if the
 * playhead is outside it; during playback it moves once the playhead passes 85% of the width.
 */
export function usePlayheadFollow(): void {
  const timeline = useLatestTimeline()
  const { editor } = useTimeline().host
  // Hears of each frame before the playhead, which would else be drawn where the view was.
  useLayoutEffect(() => {
    if (!editor) return
    const { store } = timeline.current
    const scroller = timeline.current.scroller.current!
    // `time` is left out at first, so the first notice does not count as a movement.
    let last: { time?: number; playing: boolean } = { playing: editor.getState().playing }
    return editor.subscribe(() => {
      const { time, playing } = editor.getObservation()
      const hasStarted = playing && !last.playing
      const hasMoved = last.time !== undefined && time !== last.time
      // Without this, any notice from a paused editor would pull the view back to the playhead
      // after the user had scrolled away.
      const isUnchanged = time === last.time && !playing
      last = { time, playing }
      if (isUnchanged) return
      const { scrollLeft, clientWidth: width } = scroller
      if (width === 0) return
      // With scroll 2000 and width 1000, a playhead at x = 900 is past 850, so the view goes to
      // 2000 + 900 - 500 = 2400.
      const x = time * timeline.current.pixelsPerSecond - scrollLeft
      const centre = (behavior: ScrollBehavior) =>
        scroller.scrollTo({ left: scrollLeft + x - width / 2, behavior })
      if (hasStarted) store.setPlayheadFollowSuspended(false)
      if (hasStarted || !playing) {
        if (x < 0 || x > width) centre(playing ? 'instant' : 'smooth')
      } else if (store.getState().playheadFollowSuspended) {
        // While suspended the view is left alone until the moving playhead is back in its first
        // 85%.
        if (hasMoved && x >= 0 && x <= width * FOLLOW_EDGE) store.setPlayheadFollowSuspended(false)
      } else if (x > width * FOLLOW_EDGE) {
        centre('instant')
      }
    })
  }, [editor, timeline])
}

const itemIdsOf = (project: Composition): Set<string> =>
  new Set(allLayers(project).flatMap(({ clips }) => clips.map(({ id }) => id)))

/** A new item may land on a row beyond the edge, where nothing would seem to have happened. */
export function useNewItemsInView(): void {
  const { host, rowsArea } = useTimeline()
  const { project } = host
  const earlier = useRef(project)
  useEffect(() => {
    // The first run compares the project with itself and finds nothing new. Items added to a
    // project that had none are not scrolled to either.
    const known = itemIdsOf(earlier.current)
    earlier.current = project
    const layer = allLayers(project).find(({ clips }) => clips.some(({ id }) => !known.has(id)))
    const area = rowsArea.current!
    const row = layer && area.querySelector(`[data-layer-id="${CSS.escape(layer.id)}"]`)
    if (!row || known.size === 0) return
    const [shown, wanted] = [area.getBoundingClientRect(), row.getBoundingClientRect()]
    // An area from 100 to 500 and a row from 480 to 540 give a scroll of 40 down. If the row
    // sticks out at both ends, its top wins.
    const above = Math.min(0, wanted.top - shown.top)
    const below = Math.max(0, wanted.bottom - shown.bottom)
    area.scrollBy({ top: above || below, behavior: 'smooth' })
  }, [project, rowsArea])
}

export function useWheel(
  grid: RefObject<HTMLElement | null>,
  onZoom: (zoom: number) => void,
): void {
  const timeline = useLatestTimeline()
  useEffect(() => {
    const element = grid.current!
    function onWheel(event: WheelEvent): void {
      const { store, zoom, rowsArea } = timeline.current
      const { scrollHeight, clientHeight } = rowsArea.current!
      const scrollsRows = scrollHeight > clientHeight
      // Zooming has to cancel the browser's own action for this wheel, which is why the listener
      // is registered as not passive.
      if (event.ctrlKey || event.metaKey || event.shiftKey) {
        event.preventDefault()
        event.stopPropagation()
        onZoom(zoom * wheelZoomFactor(event))
      } else if (event.deltaX !== 0 || !scrollsRows) {
        // Otherwise playback would soon pull the view back from where the user scrolled.
        store.setPlayheadFollowSuspended(true)
      } else {
        // The page would turn this wheel into a sideways scroll.
        event.stopPropagation()
      }
    }
    element.addEventListener('wheel', onWheel, { passive: false })
    return () => element.removeEventListener('wheel', onWheel)
  }, [grid, onZoom, timeline])
}
