import { useSessionValue } from '../../canvas/interaction/index.ts'
import type { PictureSize } from '../../canvas/views/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { framedClipAt, mainRowFramedClips, openedPictureOf } from '../edits/index.ts'

/** Pixels between the source and the final preview, and beside them: room for their handles. */
export const FRAMING_GAP = 16
const HEIGHT_SHARE = 0.85

export function framingSourceAspect(host: EditorHost): number {
  const clip = framedClipAt(host) ?? mainRowFramedClips(host.project)[0]
  const picture = clip && openedPictureOf(host, clip)
  return picture ? picture.width / picture.height : 1
}

/** The height at which source and final preview fit side by side. */
function framingPreviewHeight(host: EditorHost, area: PictureSize): number {
  const { width, height } = host.project.display
  const aspects = framingSourceAspect(host) + width / height
  const fitting = Math.min((area.width - 3 * FRAMING_GAP) / aspects, area.height * HEIGHT_SHARE)
  return fitting > 0 ? fitting : 0
}

/** Zero outside the framing mode. Follows the playhead, which may reach a source of another shape. */
export function useFramingPreviewHeight(
  host: EditorHost,
  area: PictureSize,
  isFraming: boolean,
): number {
  return useSessionValue(host.editor, () => (isFraming ? framingPreviewHeight(host, area) : 0))
}
