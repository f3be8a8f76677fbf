/*
 * Holds which recorded part is being played back, and wraps the session's actions on parts with
 * the notices and the closing of playback that go with them. Finishing and reviewing first stop
 * the running take and wait for its parts, so that the newest one counts.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import { hasScriptGaps, partsTrack, type RecordingSession, type TrackGap } from '../takes/index.ts'

type Playback = { index: number; isWholeTake: boolean }

// In its usual corner a notice would lie on the record button of a small window.
const NOTICE = { duration: 8000, position: 'bottom-left' } as const

export function usePartsEditing(take: RecordingSession) {
  const { t } = useTranslation('proposal_studio', { keyPrefix: 'record.parts' })
  const [opened, setPlayback] = useState<Playback>()
  const lastIndex = take.segments.length - 1
  // Parts can be removed while one is open. An opened index of 4 with three parts left becomes 2,
  // and with none left the playback is closed.
  const playback =
    opened && lastIndex >= 0 ? { ...opened, index: Math.min(opened.index, lastIndex) } : undefined
  // No part sits at -1, so playingId is undefined while nothing plays.
  const playingIndex = playback?.index ?? -1
  const closePlayback = () => setPlayback(undefined)
  const playPart = (index: number) => setPlayback({ index, isWholeTake: false })
  // Changes the part within an open playback and keeps its mode, but does not open a closed one.
  const showPart = (index: number) => setPlayback((open) => open && { ...open, index })

  function remove(id: string): void {
    // Removing hands back the function that undoes it, which the notice offers as its button.
    const undo = take.removeSegment(id)
    if (take.segmentCount <= 1) closePlayback()
    const action = { label: t('undo'), onClick: undo }
    showToast({ status: 'neutral', title: t('removed'), action }, NOTICE)
  }

  async function finishTake(): Promise<void> {
    closePlayback()
    // The take that is running or closing may be the very one that fills the gap.
    if (!hasScriptGaps(await take.stop(), take.words.length)) return take.finish()
    // The take has already been stopped by now, so the button can finish directly.
    const action = { label: t('finish_anyway'), onClick: () => void take.finish() }
    showToast(
      { status: 'alert', title: t('gaps_title'), description: t('gaps_description'), action },
      NOTICE,
    )
  }

  return {
    track: partsTrack(take.segments, take.words.length),
    playback,
    playingIndex,
    playingId: take.segments[playingIndex]?.id,
    closePlayback,
    remove,
    finishTake,
    playAll: () => setPlayback({ index: 0, isWholeTake: true }),
    playPart,
    showPart,
    /** Stays in the whole take where that is open. */
    play: playback?.isWholeTake ? showPart : playPart,
    // Playback is closed before recording takes over, here and in fillGap.
    retake(id: string): void {
      closePlayback()
      take.retakeSegment(id)
    },
    fillGap({ insertAt, startWord, endWord }: TrackGap): void {
      closePlayback()
      take.recordGap(insertAt, startWord, endWord)
    },
    async review(): Promise<void> {
      // With nothing recorded, playback stays closed.
      if ((await take.stop()).length > 0) setPlayback({ index: 0, isWholeTake: true })
    },
  }
}
