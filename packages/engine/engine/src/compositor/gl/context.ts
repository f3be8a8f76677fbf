/*
 * Opens the WebGL2 context of a canvas, reports its failures and losses to the trace, and gives it
 * up when asked. A loss at creation throws WebGLContextLostError, while a later one is only traced
 * by the listener from watchContextLoss. Code that uses the context must therefore check for a
 * loss itself.
 */
import { declareTraceEvents, traceBreach, traceEvent } from '../../trace/index.ts'

export type CompositorCanvas = OffscreenCanvas | HTMLCanvasElement

export const gpuTrace = declareTraceEvents('gpu', {
  SHADER_COMPILED_AT_DRAW: traceBreach('performance'),
  TEXT_FRAME_BUDGET: traceBreach('performance'),
  CONTEXT_LOST: traceEvent(),
  CONTEXT_CREATED: traceEvent(),
  CONTEXT_UNAVAILABLE: traceEvent(),
})

export const CONTEXT_LOST_MESSAGE = 'WebGL context lost'

export class WebGLContextLostError extends Error {
  override readonly name = 'WebGLContextLostError'

  constructor() {
    super(CONTEXT_LOST_MESSAGE)
  }
}

/**
 * Without preserveDrawingBuffer the browser may clear the canvas once it has been shown, and a
 * read in a later task would find it empty.
 */
const CONTEXT_ATTRIBUTES: WebGLContextAttributes = {
  alpha: true,
  antialias: false,
  premultipliedAlpha: true,
  preserveDrawingBuffer: true,
}

const statusOf = (event: Event): string => (event as WebGLContextEvent).statusMessage ?? ''

export const openContext = (canvas: CompositorCanvas): WebGL2RenderingContext => {
  let statusMessage = ''
  const noteStatus = (event: Event): void => {
    statusMessage = statusOf(event)
  }
  let gl: WebGL2RenderingContext | null
  // The browser gives its reason only through this event, which fires during getContext, so the
  // listener is needed just around that call.
  canvas.addEventListener('webglcontextcreationerror', noteStatus)
  try {
    gl = canvas.getContext('webgl2', CONTEXT_ATTRIBUTES) as WebGL2RenderingContext | null
  } finally {
    canvas.removeEventListener('webglcontextcreationerror', noteStatus)
  }
  if (!gl) {
    gpuTrace.CONTEXT_UNAVAILABLE({ statusMessage })
    throw new Error(`WebGL2 is not available${statusMessage && `: ${statusMessage}`}`)
  }
  // A canvas returns the same context each time it is asked, so this one can already be lost.
  if (gl.isContextLost()) {
    gpuTrace.CONTEXT_LOST({ atCreation: true, statusMessage })
    throw new WebGLContextLostError()
  }
  return gl
}

export const rendererNameOf = (gl: WebGL2RenderingContext): string => {
  const debugInfo = gl.getExtension('WEBGL_debug_renderer_info')
  // Without the extension, the plain renderer name is used, which may be less specific.
  return String(gl.getParameter(debugInfo?.UNMASKED_RENDERER_WEBGL ?? gl.RENDERER))
}

/** Reports a loss and asks for no restoration: an owner starts again on a new canvas. */
export const watchContextLoss = (canvas: CompositorCanvas): (() => void) => {
  const report = (event: Event): void => {
    // The event's default is not prevented, and without that the browser does not restore the
    // context.
    gpuTrace.CONTEXT_LOST({ atCreation: false, statusMessage: statusOf(event) })
  }
  canvas.addEventListener('webglcontextlost', report)
  return () => canvas.removeEventListener('webglcontextlost', report)
}

/** A page has sixteen contexts, and one more kills the oldest: give up those that are done. */
export const loseContext = (gl: WebGL2RenderingContext): void => {
  gl.getExtension('WEBGL_lose_context')?.loseContext()
}

/** Setting a side clears the canvas even when the value is the same. */
export const resizeCanvas = (canvas: CompositorCanvas, width: number, height: number): void => {
  // The viewport does not follow a new size, so it has to be set separately before drawing.
  if (canvas.width !== width) canvas.width = width
  if (canvas.height !== height) canvas.height = height
}
