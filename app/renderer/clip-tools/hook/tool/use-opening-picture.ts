import { type EditorDocument, secondsToTicks, ticksToSeconds } from '@kavrix/editor-document'
import { useMemo } from 'react'

import type { Project } from '../../../foundation/api/index.ts'
import { playableSourceUrl, useClipsStudio } from '../../studio/index.ts'
import { hookTextDefaultY, hookTextRef, textClipByRef, textHookRef } from '../headline/index.ts'
import { type OpeningPicture, useSourceStill } from '../looks/index.ts'
import { mainAssetClips } from '../ranges/index.ts'

const OPENING = { startTicks: 0, durationTicks: secondsToTicks(3) }

/** What the style previews draw on: the first scene as it is framed. */
export function useOpeningPicture(project: Project, shown: EditorDocument): OpeningPicture {
  const [scene] = mainAssetClips(shown)
  const url = playableSourceUrl(useClipsStudio()?.source)
  const still = useSourceStill(url, ticksToSeconds(scene?.contentInTicks ?? 0))
  const framing = useMemo(() => null, [])
  const headline = textClipByRef(shown, hookTextRef(shown, textHookRef(project)))
  const y = headline?.transform.y ?? hookTextDefaultY(shown, OPENING)
  return { still, framing, headlineCentre: y / shown.project.display.height }
}
