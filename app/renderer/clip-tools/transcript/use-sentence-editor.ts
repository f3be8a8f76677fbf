import type { EditorDocument } from '@kavrix/editor-document'
import { useMemo, useState, useSyncExternalStore } from 'react'

import type { Project } from '../../foundation/api/index.ts'
import { type ClipSpan, isPieceKept, type SourceRange } from '../kept-time.ts'
import { useClipsStudio } from '../studio/index.ts'
import { useBrollPlacement } from './b-roll/use-b-roll-placement.ts'
import {
  isPauseBlock,
  keptStateOfBlock,
  type KeptState,
  playingBlockId,
  type SentenceBlock,
  summaryOf,
  withBreaths,
  withOuterSilence,
} from './sentences/sentence-blocks.ts'
import type { SentenceModel } from './sentences/sentence-model.ts'
import { useSentenceSplits } from './sentences/use-sentence-splits.ts'

/** A B-roll that starts this soon after its sentence is what a click should show. */
const BROLL_SEEK_REACH_SECS = 0.2

export type SentenceFilter = 'all' | 'kept'
export type SentenceEditor = ReturnType<typeof useSentenceEditor>

export function useSentenceEditor(
  project: Project,
  document: EditorDocument,
  model: SentenceModel,
  initialFilter: SentenceFilter,
) {
  const playback = useClipsStudio()?.playback
  const [filter, setFilter] = useState(initialFilter)
  const [focusedId, setFocusedId] = useState<string | null>(null)
  const brolls = useBrollPlacement(project, document, model)
  const rows = useSentenceSplits(model.words, model.scenes, brolls.cuts)
  const { stateOf, blocksIn, summary, firstKeptId } = useBlockStates(rows.blocks, model)
  const playingId = usePlayingBlockId(blocksIn, brolls.spanOf)
  const toggle = useBlockToggle(model)

  const isLocked = (block: SentenceBlock) =>
    summary.kept <= 1 && !isPauseBlock(block) && stateOf(block) !== 'cut'

  /** Says whether there was a place in the clip to go to. */
  function focus(block: SentenceBlock, word: SourceRange | null = null): boolean {
    setFocusedId(block.id)
    const span = brolls.spanOf(word ?? block)
    if (!span) return false
    const brollStart = (!word && brolls.brollIn(block)?.startSecs) || 0
    const isBrollNear =
      brollStart > span.startSecs && brollStart - span.startSecs < BROLL_SEEK_REACH_SECS
    playback?.seek(isBrollNear ? brollStart : span.startSecs)
    return true
  }

  return {
    brolls,
    rows,
    filter,
    setFilter,
    shown: filter === 'kept' ? blocksIn : rows.blocks,
    focusedId,
    playingId,
    firstKeptId,
    summary,
    stateOf,
    isLocked,
    focus,
    play(block: SentenceBlock, word: SourceRange | null): void {
      if (focus(block, word)) playback?.play()
    },
    toggle(block: SentenceBlock): void {
      if (stateOf(block) === 'cut') toggle.keep(block)
      else if (!isLocked(block)) toggle.drop(block)
    },
  }
}

function useBlockStates(blocks: readonly SentenceBlock[], { scenes }: SentenceModel) {
  return useMemo(() => {
    const states = new Map(blocks.map((block) => [block.id, keptStateOfBlock(block, scenes)]))
    const stateOf = ({ id }: SentenceBlock): KeptState => states.get(id) ?? 'kept'
    const blocksIn = blocks.filter((block) => stateOf(block) !== 'cut')
    const firstKeptId = blocksIn.find((block) => !isPauseBlock(block))?.id ?? null
    return { stateOf, blocksIn, firstKeptId, summary: summaryOf(blocks, stateOf) }
  }, [blocks, scenes])
}

/** A breath goes with the second of its two sentences, and comes back with it. */
function useBlockToggle({ words, scenes, cut, keep, drop }: SentenceModel) {
  const [openedScenes] = useState(scenes)
  const isIn = (range: SourceRange) => isPieceKept(scenes, range)
  const wasIn = (range: SourceRange) => isPieceKept(openedScenes, range)
  return {
    drop: (block: SentenceBlock) =>
      drop(withBreaths(block, words, (_breath, neighbour) => !isIn(neighbour))),
    keep(block: SentenceBlock): void {
      const range = withBreaths(block, words, (breath, neighbour, own) => {
        // A clip that was tight between the two stays so.
        const wasTight = wasIn(neighbour) && wasIn(own) && !wasIn(breath)
        return isIn(neighbour) && !wasTight
      })
      keep(withOuterSilence(range, words, cut, isIn))
    },
  }
}

const neverNotifies = () => () => {}

/** Renders again when another block plays, not on every tick of the player. */
function usePlayingBlockId(
  blocks: readonly SentenceBlock[],
  spanOf: (range: SourceRange) => ClipSpan | null,
): string | null {
  const playback = useClipsStudio()?.playback
  const spans = useMemo(
    () =>
      blocks.flatMap((block) => {
        const span = spanOf(block)
        return span ? { ...span, id: block.id } : []
      }),
    [blocks, spanOf],
  )
  return useSyncExternalStore(playback?.subscribeTime ?? neverNotifies, () =>
    playback ? playingBlockId(spans, playback.getCurrentTime()) : null,
  )
}
