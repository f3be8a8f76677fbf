/*
 * Holds the actions behind a caption segment: selecting, revealing, retiming, retyping, splitting
 * and merging. Word changes go through `editWords`, which resolves the current words inside
 * `host.apply` and stores the returned list. Phrases are addressed by clip id, first word index
 * and word count, so an edit that moves the indexes must be followed by a matching selection.
 */
import {
  type CaptionWord,
  resolveClipCaptions,
  type ResolvedCaptions,
  secondsToTicks,
  setCaptionWords,
  type Tick,
  ticksToSeconds,
} from '@kavrix/editor-document'
import type { TFunction } from 'i18next'
import { ArrowLeftToLineIcon, ArrowRightToLineIcon, ScissorsIcon } from 'lucide-react'

import {
  alignTypedCaptionText,
  type CaptionPhrase,
  contentTimeAt,
  findVideoClip,
  mergePhrases,
  minPhraseSpan,
  nearestCutWord,
  requireCaptions,
  retimePhrase,
  splitPhrase,
} from '../../captions/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { type ContextMenuOption, playheadSecondsOf, type TickSpan } from '../state/index.ts'
import { type LanePhrase, phraseRevealTime } from './lane-phrases.ts'

export type SegmentGrip = 'move' | 'start' | 'end'

/** Where a dragged phrase stands, kept between its neighbours and inside its clip. */
export function draggedSpanOf(phrase: LanePhrase, grip: SegmentGrip, travel: Tick): TickSpan {
  // Take a phrase at 1–3 s in a clip at 0–7 s, with the next phrase at 4. Moving it by 5 s gives a
  // latest start of 4 − 2 = 2, hence 2–4. Dragging its end by 5 s gives 1–4.
  const { startTicks: start, endTicks: end, clip, previous, next } = phrase
  const lowest = Math.max(previous?.endTicks ?? 0, clip.startTicks)
  const highest = Math.min(next?.startTicks ?? Infinity, clip.startTicks + clip.durationTicks)
  if (grip === 'end') {
    // The minimum length is applied last, so it wins over the neighbour's limit.
    const toTicks = Math.max(Math.min(end + travel, highest), start + minPhraseSpan)
    return { fromTicks: start, toTicks }
  }
  // When the gap is shorter than the phrase, `highest - (end - start)` falls below `lowest`; the
  // outer `Math.max` then pins the start to `lowest`.
  const latest = grip === 'start' ? end - minPhraseSpan : Math.max(lowest, highest - (end - start))
  const fromTicks = Math.min(Math.max(start + travel, lowest), latest)
  return { fromTicks, toTicks: grip === 'start' ? end : fromTicks + end - start }
}

function editWords(
  host: EditorHost,
  clipId: string,
  change: (captions: ResolvedCaptions) => CaptionWord[],
): void {
  // Works from the project that `apply` passes in, not from the one the segment was drawn with.
  host.apply((project) => {
    const { clip } = findVideoClip(project, clipId)
    const words = change(resolveClipCaptions(requireCaptions(project), clip))
    return { project: setCaptionWords(project, clipId, words), dropped: [] }
  })
}

export function selectPhrase(
  host: EditorHost,
  { clipId, first, count }: Pick<CaptionPhrase, 'clipId' | 'first' | 'count'>,
): void {
  host.select({ kind: 'caption', clipId, phrase: { first, count } })
}

/** Selects a phrase and brings the playhead to where it is fully shown. */
export function revealPhrase(host: EditorHost, phrase: LanePhrase): void {
  selectPhrase(host, phrase)
  const { editor } = host
  if (!editor) return
  host.run(async () => {
    const target = phraseRevealTime(host.project, phrase.clip, phrase)
    const now = secondsToTicks(playheadSecondsOf(host))
    // Pausing comes first, so playback does not carry the playhead on from the target.
    if (editor.getState().playing) await editor.pause()
    // A playhead already between the reveal time and the phrase's end stays where it is.
    if (now < target || now > phrase.endTicks) await editor.seek(ticksToSeconds(target))
  })
}

export function movePhrase(host: EditorHost, phrase: LanePhrase, span: TickSpan): void {
  const { clip, first, count } = phrase
  // Selected even when the drag ends where it began, in which case no edit follows.
  selectPhrase(host, phrase)
  if (span.fromTicks === phrase.startTicks && span.toTicks === phrase.endTicks) return
  // Words are timed in the clip's content, so the timeline positions are converted before
  // retiming.
  const [from, to] = [contentTimeAt(clip, span.fromTicks), contentTimeAt(clip, span.toTicks)]
  host.run(() =>
    editWords(host, clip.id, ({ words }) => retimePhrase(words, first, count, from, to)),
  )
}

export function retypePhrase(
  host: EditorHost,
  { clipId, first, count }: LanePhrase,
  text: string,
): void {
  host.run(() =>
    editWords(host, clipId, ({ words, settings }) =>
      alignTypedCaptionText(words, first, count, text, settings.style.textTransform),
    ),
  )
}

export function phraseMenuOptionsOf(
  host: EditorHost,
  phrase: LanePhrase,
  t: TFunction<'native-editor'>,
): ContextMenuOption[] {
  const { clip, clipId, first, count, previous, next } = phrase
  // Read once when the menu is built, so the split uses the position at which it was offered even
  // if playback goes on.
  const now = secondsToTicks(playheadSecondsOf(host))
  function mergeWith(neighbour: CaptionPhrase): void {
    // Works for either neighbour: words 0–1 merged with word 2 give first 0 and count 3, whichever
    // phrase was clicked.
    const merged = {
      clipId,
      first: Math.min(first, neighbour.first),
      count: count + neighbour.count,
    }
    editWords(host, clipId, ({ words }) => mergePhrases(words, merged.first, merged.count))
    // The old selection would cover only part of the merged phrase.
    selectPhrase(host, merged)
  }
  const options: ContextMenuOption[] = []
  // A phrase of one word has no place to cut.
  if (count > 1 && phrase.startTicks <= now && now <= phrase.endTicks) {
    options.push({
      title: t('captions.timeline.split_here'),
      icon: <ScissorsIcon />,
      onClick: () =>
        editWords(host, clipId, ({ words }) =>
          splitPhrase(
            words,
            first,
            count,
            nearestCutWord(words, first, count, contentTimeAt(clip, now)),
          ),
        ),
    })
  }
  if (previous) {
    const title = t('captions.timeline.merge_previous')
    options.push({ title, icon: <ArrowLeftToLineIcon />, onClick: () => mergeWith(previous) })
  }
  if (next) {
    const title = t('captions.timeline.merge_next')
    options.push({ title, icon: <ArrowRightToLineIcon />, onClick: () => mergeWith(next) })
  }
  return options
}
