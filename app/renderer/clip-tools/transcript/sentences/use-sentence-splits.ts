import { useMemo, useState } from 'react'

import type { KeptRange } from '../../hook/index.ts'
import type { SpokenWord } from '../../words/index.ts'
import {
  buildSentenceBlocks,
  isPauseBlock,
  keptStateSplits,
  NO_REGROUPING,
  overlayRegrouping,
  type Regrouping,
  type SentenceBlock,
} from './sentence-blocks.ts'

export type SentenceSplits = ReturnType<typeof useSentenceSplits>

/** The words as blocks, with the splits and joins that the user makes while the tool is open. */
export function useSentenceSplits(
  words: readonly SpokenWord[],
  kept: readonly KeptRange[],
  base: Regrouping,
) {
  const [own, setOwn] = useState(NO_REGROUPING)
  const blocks = useMemo(() => {
    const splitStarts = new Set([...base.splitStarts, ...keptStateSplits(words, kept)])
    return buildSentenceBlocks(words, overlayRegrouping({ ...base, splitStarts }, own))
  }, [words, kept, base, own])

  const mark = (kind: keyof Regrouping, start: number) =>
    setOwn((marks) => overlayRegrouping(marks, { ...NO_REGROUPING, [kind]: new Set([start]) }))

  function joinableNeighbourOf(block: SentenceBlock, step: 1 | -1): SentenceBlock | undefined {
    const index = blocks.findIndex(({ id }) => id === block.id)
    const neighbour = index < 0 || isPauseBlock(block) ? undefined : blocks[index + step]
    return neighbour && !isPauseBlock(neighbour) ? neighbour : undefined
  }

  return {
    blocks,
    canJoinUp: (block: SentenceBlock) => joinableNeighbourOf(block, -1) !== undefined,
    canJoinDown: (block: SentenceBlock) => joinableNeighbourOf(block, 1) !== undefined,
    splitAt: (wordStart: number) => mark('splitStarts', wordStart),
    joinUp: (block: SentenceBlock) => mark('joinStarts', block.start),
    joinDown(block: SentenceBlock): void {
      const next = joinableNeighbourOf(block, 1)
      if (next) mark('joinStarts', next.start)
    },
  }
}
