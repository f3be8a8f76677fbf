import {
  type EditorDocument,
  hookTextDefaultY,
  secondsToTicks,
  ticksToSeconds,
} from '@kavrix/editor-document'
import { useMemo } from 'react'

import type { Project } from '../../foundation/api/index.ts'
import { framingFromDocument } from '../framing/edits/index.ts'
import { hookTextRef, textClipByRef, textHookRef } from '../hook/headline/index.ts'
import { hookTeaserId } from '../hook/layers/index.ts'
import { type OpeningPicture, useSourceStill } from '../hook/looks/index.ts'
import { mainAssetClips, mainRowOf } from '../hook/ranges/index.ts'
import { playableSourceUrl, useClipsStudio } from '../studio/index.ts'

const STILL_OFFSET = secondsToTicks(0.25)
const OPENING = { startTicks: 0, durationTicks: secondsToTicks(3) }

/** What the style previews draw on: the scene under the headline, as it is framed. */
export function useOpeningPicture(project: Project, shown: EditorDocument): OpeningPicture {
  const teaser = mainRowOf(shown)?.clips.find(({ id }) => id === hookTeaserId)
  const scene = teaser?.kind === 'video' ? teaser : mainAssetClips(shown)[0]
  const url = playableSourceUrl(useClipsStudio()?.source)
  // Well inside the scene: its very first frame may still show the shot before.
  const sourceSecs = scene
    ? ticksToSeconds(scene.contentInTicks + Math.min(scene.durationTicks / 2, STILL_OFFSET))
    : 0
  const still = useSourceStill(url, sourceSecs)
  const framing = useMemo(() => framingFromDocument(shown, sourceSecs) ?? null, [shown, sourceSecs])
  const headline = textClipByRef(shown, hookTextRef(shown, textHookRef(project)))
  // The previews draw a headline about its centre, and one that hangs from the top names none.
  const hangs = headline?.sizing.mode === 'intrinsic' && headline.sizing.anchorY === 0
  const y = headline && !hangs ? headline.transform.y : hookTextDefaultY(shown, OPENING)
  return { still, framing, headlineCentre: y / shown.project.display.height }
}
