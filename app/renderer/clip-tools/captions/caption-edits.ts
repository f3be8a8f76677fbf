import {
  type Composition,
  type EditorDocument,
  setClipCaptioned,
  setProjectCaptions,
} from '@kavrix/editor-document'

import { captionStyleFromPreset } from '../../editor/captions/presets/index.ts'
import {
  applyCaptionStyle,
  captionedVideoClips,
  captionsVisible,
} from '../../editor/captions/settings/index.ts'
import type { PublicCaptionStyle } from '../../foundation/api/index.ts'

export const captionsShown = ({ project }: EditorDocument): boolean =>
  project.captions?.hidden !== true

export const captionPresetIdOf = ({ project }: EditorDocument): string | null =>
  project.captions?.presetId ?? null

/** Clips that were hidden one by one stay so, unless that would leave nothing to see. */
export function setCaptionsShown(document: EditorDocument, isShown: boolean): EditorDocument {
  if (!document.project.captions) return document
  const { hidden: _hidden, ...settings } = document.project.captions
  const switched = setProjectCaptions(
    document.project,
    isShown ? settings : { ...settings, hidden: true },
  )
  const project = clearClipHiddenMarks(switched, false)
  const staysHidden = isShown && !captionsVisible(project)
  return { ...document, project: staysHidden ? clearClipHiddenMarks(project, true) : project }
}

function clearClipHiddenMarks(project: Composition, mark: boolean): Composition {
  return captionedVideoClips(project).reduce((changed, { clip }) => {
    const { hidden, ...override } = clip.captioned!
    return hidden === mark ? setClipCaptioned(changed, clip.id, override) : changed
  }, project)
}

export function applyCaptionPresetToAll(
  document: EditorDocument,
  style: PublicCaptionStyle,
): EditorDocument {
  const { project } = document
  if (!project.captions) return document
  return {
    ...document,
    project: applyCaptionStyle(project, captionStyleFromPreset(style, project), { kind: 'all' }),
  }
}
