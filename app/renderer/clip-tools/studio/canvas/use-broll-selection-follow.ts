import type { EditorDocument } from '@kavrix/editor-document'
import { useEffect, useEffectEvent } from 'react'

import type { EditorSelection } from '../../../editor/host/index.ts'
import { brollClips } from '../../../editor/media/b-roll-clips.ts'
import { mainRowOf } from '../../hook/index.ts'
import { useClipsStudio } from '../clips-studio-context.ts'
import { useToolParameter } from '../tools/use-active-tool.ts'

/** Selecting a B-roll on the canvas opens it in the sentence tool. */
export function useBrollSelectionFollow(selection: EditorSelection, shown: EditorDocument): void {
  const studio = useClipsStudio()
  const [, setTool] = useToolParameter()
  const id = selection.kind === 'items' && selection.ids.length === 1 ? selection.ids[0] : undefined

  const follow = useEffectEvent((clipId: string) => {
    const broll = brollClips(shown).find((each) => each.clipId === clipId)
    if (!studio || !broll || broll.layerId === mainRowOf(shown)?.id) return
    void setTool('sentences')
    studio.requestBroll(clipId)
  })
  useEffect(() => {
    if (id) follow(id)
  }, [id])
}
