/*
 * Finds the caption at the player's current time and selects it as that time moves. The hook
 * compares each editor notification with the clip id kept in a ref, so host.select runs on a
 * change of caption and not on each notification.
 */
import { secondsToTicks, type VideoClip } from '@kavrix/editor-document'
import { useEffect, useEffectEvent, useRef } from 'react'

import { captionAtTime } from '../../captions/index.ts'
import { type EditorHost, hasSelection } from '../../host/index.ts'

export function captionAtPlayhead({ project, editor }: EditorHost): VideoClip | undefined {
  return captionAtTime(project, secondsToTicks(editor?.getObservation().time ?? 0))
}

/** Keeps the captions under the playhead selected, without rendering on every frame. */
export function useFollowPlayhead(host: EditorHost): void {
  const last = useRef<{ clipId?: string; isFirstMatch: boolean }>({ isFirstMatch: true })
  const follow = useEffectEvent(() => {
    const clipId = captionAtPlayhead(host)?.id
    const isNews = clipId !== last.current.clipId || last.current.isFirstMatch
    // Stored before the checks below: a caption passed while something else is selected is no
    // longer news afterwards, unless no caption has been followed yet.
    last.current.clipId = clipId
    const { selection } = host
    const mayFollow = selection.kind === 'caption' || !hasSelection(host)
    if (clipId === undefined || !isNews || !mayFollow) return
    last.current.isFirstMatch = false
    if (selection.kind === 'caption' && selection.clipId === clipId) return
    host.select({ kind: 'caption', clipId })
  })
  const { editor, project } = host
  useEffect(() => {
    if (!editor || !project.captions) return undefined
    follow()
    return editor.subscribe(() => follow())
  }, [editor, project])
}
