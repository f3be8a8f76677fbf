/*
 * Resolves a caption selection to its clip, the settings in force there and the target that edits
 * should go to. The result is undefined if the selection is of another kind or its clip has no
 * captions any more.
 */
import { type CaptionSettings, resolveClipCaptions, type VideoClip } from '@kavrix/editor-document'

import type { EditorHost } from '../host/index.ts'
import { captionedVideoClips, type CaptionTarget } from './settings/index.ts'

export type SelectedCaptions = { clip: VideoClip; settings: CaptionSettings; target: CaptionTarget }

export function selectedCaptionSettings(
  { project, selection }: Pick<EditorHost, 'project' | 'selection'>,
  applyToAll: boolean,
): SelectedCaptions | undefined {
  if (selection.kind !== 'caption' || !project.captions) return undefined
  const clip = captionedVideoClips(project).find(({ clip }) => clip.id === selection.clipId)?.clip
  if (!clip) return undefined
  return {
    clip,
    settings: resolveClipCaptions(project.captions, clip).settings,
    target: applyToAll ? { kind: 'all' } : { kind: 'clip', clipId: clip.id },
  }
}
