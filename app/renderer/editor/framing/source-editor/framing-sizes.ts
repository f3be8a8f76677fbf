import type { PictureSize } from '../../canvas/views/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { framedClipAt, mainRowFramedClips, openedPictureOf } from '../edits/index.ts'

/** Pixels between the source and the final preview. */
export const FRAMING_GAP = 8
const HEIGHT_SHARE = 0.85

export function framingSourceAspect(host: EditorHost): number {
  const clip = framedClipAt(host) ?? mainRowFramedClips(host.project)[0]
  const picture = clip && openedPictureOf(host, clip)
  return picture ? picture.width / picture.height : 1
}

/** The height at which source and final preview fit side by side. */
export function framingPreviewHeight(host: EditorHost, area: PictureSize): number {
  const { width, height } = host.project.display
  const aspects = framingSourceAspect(host) + width / height
  const fitting = Math.min((area.width - FRAMING_GAP) / aspects, area.height * HEIGHT_SHARE)
  return fitting > 0 ? fitting : 0
}
