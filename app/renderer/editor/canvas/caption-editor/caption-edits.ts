/*
 * Builds the edits that the caption box drafts and commits: moving, hiding and retyping. Each one
 * reads the captions from the project it is applied to, not from the one on screen when it was
 * made.
 */
import {
  type Composition,
  type ProjectEdit,
  resolveClipCaptions,
  setCaptionWords,
} from '@kavrix/editor-document'

import {
  alignTypedCaptionText,
  type CaptionTarget,
  findVideoClip,
  setCaptionSetting,
} from '../../captions/index.ts'
import { editOf } from '../../host/index.ts'
import type { Point } from '../geometry/index.ts'
import type { CaptionCanvasBox } from './caption-boxes.ts'

export function captionsOfClip(project: Composition, clipId: string) {
  if (!project.captions) throw new Error(`No captions on clip ${clipId}`)
  return resolveClipCaptions(project.captions, findVideoClip(project, clipId).clip)
}

/** The shift is in pixels of the project. */
export function moveCaptions(clipId: string, target: CaptionTarget, shift: Point): ProjectEdit {
  // Placement is a fraction of the display: 270 pixels up on a height of 1080 takes 0.8 to 0.55.
  // The start is read from the pressed clip, even when the target is all captions; scale and
  // rotation are carried along.
  return editOf((project) => {
    const { placement } = captionsOfClip(project, clipId).settings
    const x = placement.x + shift.x / project.display.width
    const y = placement.y + shift.y / project.display.height
    return setCaptionSetting(project, target, 'placement', { ...placement, x, y })
  })
}

export function hideClipCaptions(clipId: string): ProjectEdit {
  return editOf((project) => setCaptionSetting(project, { kind: 'clip', clipId }, 'hidden', true))
}

export function retypeCaption(
  { clip, first, count }: CaptionCanvasBox,
  typed: string,
): ProjectEdit {
  return editOf((project) => {
    const { words, settings } = captionsOfClip(project, clip.id)
    // Gets the full list plus the run that was on screen, so words outside the run are still there
    // to be stored with it.
    const aligned = alignTypedCaptionText(words, first, count, typed, settings.style.textTransform)
    return setCaptionWords(project, clip.id, aligned)
  })
}
