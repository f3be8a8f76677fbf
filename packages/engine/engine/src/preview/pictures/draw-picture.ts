/*
 * Renders a playback picture within the active pass and presents it immediately, unlike stills,
 * which wait in a queue until the pass ends.
 */
import type { PictureResult } from '../intent/index.ts'
import { requirePass } from '../runtime/index.ts'
import type { PictureOutput, PictureRequest, PreviewRuntime } from '../runtime/index.ts'
import { attachPictureOutput, isShown, present, scaledSize } from './outputs.ts'
import { renderPicture } from './render-picture.ts'

/** Shows the frame at once if it is ready; otherwise the output keeps the last one. */
export const drawPicture = (
  runtime: PreviewRuntime,
  output: PictureOutput,
  request: PictureRequest & { playing: boolean },
): PictureResult => {
  const startedAt = performance.now()
  const pass = requirePass(runtime, 'drawPicture')
  const picture = attachPictureOutput(runtime, pass, output, request)
  const how = { kind: 'playback', playing: request.playing } as const
  const { ready, image, errors } = renderPicture(runtime, pass, picture, request, how)
  const size = scaledSize(request.size, pass.pixelRatio)
  // Presenting is skipped if the output already shows this image at this size, so a paused preview
  // is not copied again at every pass. A changed size presents the same image anew.
  if (runtime.graphics && image && !isShown(picture, image, size)) {
    present(runtime.graphics, { picture, image, ...size })
  }
  // Added up, because several pictures may be drawn in one pass.
  pass.picturesMs += performance.now() - startedAt
  return { ready, image, errors }
}
