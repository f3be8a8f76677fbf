import type { EditorDocument } from '@kavrix/editor-document'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'

import { formatClock, showToast } from '../../../design-system/index.ts'
import type { Project } from '../../../foundation/api/index.ts'
import { keptSpan, mainTranscript, rebuildToRanges, rebuildWithHook } from '../../hook/index.ts'
import { isWithin, keptSecondsBefore, type SourceRange } from '../../kept-time.ts'
import { MAX_CLIP_SECS, useClipsStudio, wordsAroundOwn } from '../../studio/index.ts'
import { captionRowText, toSpokenWords } from '../../words/index.ts'
import { keptStateOfRange, paragraphFixBlocks } from './paragraph-blocks.ts'
import type { SentenceModel } from './sentence-model.ts'
import { useKeptRangeEdits } from './use-kept-range-edits.ts'

/** An edited video lists the words of its own transcript, timed as it plays them. */
export function useVideoSentenceModel(project: Project, document: EditorDocument): SentenceModel {
  const studio = useClipsStudio()
  const edits = useKeptRangeEdits(project, document)
  const { scenes, transcript } = edits
  const span = keptSpan(edits.shown)

  function fixableWordsOf(range: SourceRange) {
    const isKept = keptStateOfRange(paragraphFixBlocks(transcript), scenes, range) === 'kept'
    return isKept ? transcript.filter((word) => isWithin(word, range)) : []
  }

  return {
    scope: 'video',
    words: transcript,
    scenes,
    cut: edits.cut,
    timecodeOf: (time) => formatClock(keptSecondsBefore(scenes, time)),
    drop: edits.drop,
    keep: (block) => edits.restore((newest) => rebuildWithHook(newest, edits.rangesWith(block))),
    fixableTextOf: (range) => captionRowText(fixableWordsOf(range)) || null,
    fix: (range, text) => edits.fixWords(fixableWordsOf(range), text),
    openTimeline: studio && span && (() => studio.openVideoTrim(project.projectId, span)),
  }
}

/** A clip also lists what was said before and after it, so that it can grow. */
export function useClipSentenceModel(project: Project, document: EditorDocument): SentenceModel {
  const { t } = useTranslation('collection_v2')
  const studio = useClipsStudio()
  const sourceWords = studio?.sourceWords ?? null
  const edits = useKeptRangeEdits(project, document)
  const { shown, scenes, transcript } = edits
  const own = mainTranscript(shown)
  const words = useMemo(() => toSpokenWords(wordsAroundOwn(sourceWords, own)), [sourceWords, own])
  const span = keptSpan(shown)
  // The ends of a clip are snapped to frames and may lie just inside its first and last word.
  const slack = 1 / shown.project.timeline.fps
  const isWithinClip = (range: SourceRange) =>
    span !== null && isWithin(range, { start: span.startTime - slack, end: span.endTime + slack })
  const fixableWordsOf = (range: SourceRange) =>
    isWithinClip(range) ? transcript.filter((word) => isWithin(word, range)) : []

  function keep(block: SourceRange): void {
    const ranges = edits.rangesWith(block)
    const seconds = keptSecondsBefore(scenes, Infinity) + block.end - block.start
    if (span && !isWithinClip(block) && seconds > MAX_CLIP_SECS) {
      showToast({ status: 'danger', title: t('trim.too_long', { minutes: MAX_CLIP_SECS / 60 }) })
      return
    }
    // A scene that was made longer in the editor lacks the words of what it took in.
    edits.restore((newest) =>
      rebuildToRanges(newest, ranges, wordsAroundOwn(sourceWords, mainTranscript(newest))),
    )
  }

  return {
    scope: 'clip',
    words,
    scenes,
    cut: edits.cut,
    timecodeOf: formatClock,
    drop: edits.drop,
    keep,
    fixableTextOf: (range) => captionRowText(fixableWordsOf(range)) || null,
    fix: (range, text) => edits.fixWords(fixableWordsOf(range), text),
    openTimeline: studio && span && (() => studio.openTrim(project.projectId, span)),
  }
}
