import type { EditorDocument } from '@kavrix/editor-document'
import { useMemo, useState } from 'react'

import type { Project } from '../../foundation/api/index.ts'
import { useClipDocument } from '../document/index.ts'
import {
  type AgentHookText,
  hookLookOf,
  type HookTextLook,
  hookTextRef,
  hookTextWithoutPreset,
  replaceHookTextIfHigh,
  textClipByRef,
  textHookRef,
} from '../hook/headline/index.ts'
import { type HookTeaser, readCollectionHook } from '../hook/layers/index.ts'
import { useOriginalHook } from '../hook/looks/index.ts'
import { type KeptRange, keptRanges, mainTranscript } from '../hook/ranges/index.ts'
import {
  openingIssueOf,
  pickQuoteHooks,
  pickTeaserMoments,
  wordsInScenes,
} from '../hook/suggestions/index.ts'
import { useClipsStudio } from '../studio/index.ts'
import { rememberTypedHeadline, typedHeadlineOf } from './typed-headlines.ts'
import { type Headline, openingTextOf, withHeadline, withTeaser } from './write-clip-hook.ts'

type OpenClip = ReturnType<typeof useClipDocument>

/** On the first frame a headline has not popped in yet, and a change to it would not be seen. */
const HEADLINE_AT_REST_SECS = 0.6
const WHITE_BOX: HookTextLook = { kind: 'preset', style: 'box' }

const isCapitalised = (look: HookTextLook): boolean =>
  look.kind === 'preset' && look.style === 'viral'

export type ClipHook = ReturnType<typeof useClipHook>

/** The document says what is on. Only what was switched off is remembered here, for its return. */
export function useClipHook(project: Project, savedDocument: EditorDocument) {
  const clip = useClipDocument(project, savedDocument)
  const { shown } = clip
  const { scenes, words, opening, teaserCandidates } = useMemo(() => {
    const scenes = keptRanges(shown)
    const words = wordsInScenes(mainTranscript(shown), scenes)
    const opening = openingIssueOf(words, scenes)
    return { scenes, words, opening, teaserCandidates: pickTeaserMoments(words, scenes) }
  }, [shown])
  const headline = useHeadline(project, clip, () => pickQuoteHooks(project.title, words, '')[0])
  const moment = useTeaser(project, clip, teaserCandidates[0])
  const hasAnyHook = headline.isShown || Object.values(readCollectionHook(shown)).some(Boolean)
  return { shown, scenes, opening, teaserCandidates, hasAnyHook, ...headline, ...moment }
}

function useHeadline(
  project: Project,
  { shown, change }: OpenClip,
  bestIdea: () => string | undefined,
) {
  const named = textHookRef(project)
  const ref = hookTextRef(shown, named)
  const playback = useClipsStudio()?.playback
  const headlineClip = textClipByRef(shown, ref)
  const written = openingTextOf(shown, named)?.text.value
  const [last, setLast] = useState<Headline>({
    text: project.title.trim(),
    look: WHITE_BOX,
    original: null,
  })

  const [typedEarlier] = useState(() => typedHeadlineOf(project.projectId))
  const look = headlineClip ? hookLookOf(headlineClip) : last.look
  // A look in capitals does not take away how the text was typed.
  const typed = isCapitalised(look)
    ? [last.text, typedEarlier].find((each) => each?.toLocaleUpperCase() === written)
    : null
  const text = typed ?? written ?? last.text
  const own: AgentHookText | null = hookTextWithoutPreset(shown, ref) ?? last.original
  const original = useOriginalHook(project, own === null).data ?? null
  const current: Headline = { text, look, original: own ?? original }

  function write(fields: Partial<Headline>, isShown = true): void {
    const next = { ...current, ...fields }
    if (!change((document) => withHeadline(document, named, isShown ? next : null))) return
    setLast(next)
    if (isCapitalised(next.look)) rememberTypedHeadline(project.projectId, next.text)
    if (isShown && playback && !playback.isPlaying) playback.seek(HEADLINE_AT_REST_SECS)
  }

  return {
    text,
    isShown: written !== undefined,
    setText: (typed: string) => write({ text: typed }),
    setShown: (isShown: boolean) =>
      write(isShown && !text.trim() ? { text: bestIdea() ?? '' } : {}, isShown),
    textStyles: {
      look,
      original: current.original,
      headline: headlineClip,
      applyLook: (chosen: HookTextLook) => write({ look: chosen }),
    },
  }
}

function useTeaser(project: Project, { shown, change }: OpenClip, bestPick: KeptRange | undefined) {
  const { teaser } = readCollectionHook(shown)
  const [switchedOff, setSwitchedOff] = useState<HookTeaser | null>(null)
  // Without a candidate there is no teaser to switch on, but one can still be picked by hand.
  const [isChoosing, setChoosing] = useState(false)

  function write(next: HookTeaser | null): void {
    const named = textHookRef(project)
    // The headline now stands over another scene, whose faces it must keep clear of.
    change((before) =>
      replaceHookTextIfHigh(before, withTeaser(before, named, next), hookTextRef(before, named)),
    )
  }
  const setTeaserWindow = ({ startTime, endTime }: KeptRange) =>
    write({ startTime, endTime, transition: teaser?.transition ?? 'cut' })

  function setMomentOn(isOn: boolean): void {
    setChoosing(isOn && !switchedOff && !bestPick)
    if (!isOn) {
      setSwitchedOff(teaser)
      if (teaser) write(null)
    } else if (switchedOff) write(switchedOff)
    else if (bestPick) setTeaserWindow(bestPick)
  }
  return { teaser, isMomentOn: teaser !== null || isChoosing, setMomentOn, setTeaserWindow }
}
