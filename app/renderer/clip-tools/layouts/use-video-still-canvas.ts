import { type RefObject, useEffect, useEffectEvent } from 'react'

/** A player that changes between videos keeps all but one of them transparent. */
function visibleVideoOf(host: HTMLElement | null): HTMLVideoElement | undefined {
  const videos = [...(host?.querySelectorAll('video') ?? [])]
  return videos.find(({ style }) => style.opacity === '1') ?? videos[0]
}

/** Assigning a size clears a canvas and allocates it anew, even when the size is the same. */
export function resizeCanvas(canvas: HTMLCanvasElement, width: number, height: number): void {
  if (canvas.width !== width) canvas.width = width
  if (canvas.height !== height) canvas.height = height
}

/** Gives a canvas one pixel for each that it covers on the screen; false where it covers none. */
export function fitCanvasToScreen(canvas: HTMLCanvasElement): boolean {
  const width = Math.round(canvas.clientWidth * devicePixelRatio)
  const height = Math.round(canvas.clientHeight * devicePixelRatio)
  if (width === 0 || height === 0) return false
  resizeCanvas(canvas, width, height)
  return true
}

/** Paints a canvas from the video shown inside a host, once per display frame. */
export function useVideoStillCanvas(
  canvasRef: RefObject<HTMLCanvasElement | null>,
  hostRef: RefObject<HTMLElement | null> | undefined,
  draw: (context: CanvasRenderingContext2D, video: HTMLVideoElement) => void,
): void {
  const drawLatest = useEffectEvent(draw)
  useEffect(() => {
    if (!hostRef) return
    let request = requestAnimationFrame(function pass() {
      request = requestAnimationFrame(pass)
      const video = visibleVideoOf(hostRef.current)
      const context = canvasRef.current?.getContext('2d')
      if (!context || !video || video.readyState < video.HAVE_CURRENT_DATA) return
      if (!fitCanvasToScreen(context.canvas)) return
      context.clearRect(0, 0, context.canvas.width, context.canvas.height)
      drawLatest(context, video)
    })
    return () => cancelAnimationFrame(request)
  }, [canvasRef, hostRef])
}
