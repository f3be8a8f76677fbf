/**
 * Finds out which browser features the engine needs are lacking, and gives an issue with a code
 * and a message for each. Drawing is tested by creating a real WebGL 2 context, since a browser
 * can know the interface and still refuse a context. Decoders and sound are tested only by the
 * presence of their global names.
 */
export type EngineCapabilityIssue = {
  code:
    | 'no-offscreen-canvas'
    | 'no-webgl2'
    | 'no-video-decoder'
    | 'no-audio-decoder'
    | 'no-audio-worklet'
  /** What was looked for. */
  checking: string
  message: string
}

/**
 * One absent name is enough to fail its whole group.
 */
const has = (...names: string[]): boolean => names.every((name) => name in globalThis)

const hasCanvas = (): boolean =>
  has('OffscreenCanvas', 'ImageBitmapRenderingContext') &&
  'transferToImageBitmap' in OffscreenCanvas.prototype

/** Why there is no WebGL 2 context, in the platform's words; undefined when there is one. */
const missingWebgl = (): string | undefined => {
  const canvas = new OffscreenCanvas(1, 1)
  let reason = ''
  const takeReason = (event: Event): void => {
    reason = (event as WebGLContextEvent).statusMessage
  }
  // The event with the reason comes while a context is being asked for, so the listener has to be
  // in place before getContext.
  canvas.addEventListener('webglcontextcreationerror', takeReason)
  try {
    const context = canvas.getContext('webgl2')
    // Browsers limit the number of live contexts, so this one is given up at once instead of
    // waiting for garbage collection.
    context?.getExtension('WEBGL_lose_context')?.loseContext()
    return context ? undefined : reason
  } catch (error) {
    return error instanceof Error ? error.message : String(error)
  } finally {
    canvas.removeEventListener('webglcontextcreationerror', takeReason)
  }
}

const checkDrawing = (): EngineCapabilityIssue[] => {
  // The WebGL test constructs an OffscreenCanvas and so must not run without one. Such a browser
  // gets this one drawing issue and no second one about WebGL.
  if (!hasCanvas()) {
    return [
      {
        code: 'no-offscreen-canvas',
        checking: 'OffscreenCanvas.transferToImageBitmap, ImageBitmapRenderingContext',
        message:
          'This browser has no OffscreenCanvas with transferToImageBitmap and a bitmaprenderer context, which the engine draws and shows pictures with',
      },
    ]
  }
  const reason = missingWebgl()
  // Compared with undefined because an empty reason is a failure too. The message then ends after
  // the word context, without a colon.
  if (reason === undefined) return []
  const message = `This browser gives no WebGL2 context${reason && `: ${reason}`}`
  return [{ code: 'no-webgl2', checking: "OffscreenCanvas.getContext('webgl2')", message }]
}

const REQUIRED_INTERFACES: readonly (EngineCapabilityIssue & { names: string[] })[] = [
  {
    code: 'no-video-decoder',
    names: ['VideoDecoder', 'VideoFrame'],
    checking: 'VideoDecoder, VideoFrame',
    message:
      'This browser has no WebCodecs VideoDecoder and VideoFrame, which the engine decodes video with',
  },
  {
    code: 'no-audio-decoder',
    names: ['AudioDecoder'],
    checking: 'AudioDecoder',
    message: 'This browser has no WebCodecs AudioDecoder, which the engine decodes sound with',
  },
  {
    code: 'no-audio-worklet',
    names: ['AudioContext', 'AudioWorkletNode'],
    checking: 'AudioContext, AudioWorkletNode',
    message: 'This browser has no Web Audio AudioWorklet, which the engine plays sound with',
  },
]

/** What the platform lacks for a preview; nothing when it can start. */
export const checkEngineSupport = (): EngineCapabilityIssue[] => [
  ...checkDrawing(),
  ...REQUIRED_INTERFACES.filter(({ names }) => !has(...names)).map(
    ({ code, checking, message }) => ({ code, checking, message }),
  ),
]
