import { useState } from 'react'

import type { SentenceEdits } from '../../clip-tools/text-tool/index.ts'

const NO_EDITS: SentenceEdits = { wordCuts: {}, wordFixes: {} }

/** The cuts and fixes of results that have no project to keep them; they end with the page. */
export function useSentenceEditsStore() {
  const [edits, setEdits] = useState<ReadonlyMap<string, SentenceEdits>>(new Map())
  return {
    editsOf: (key: string) => edits.get(key) ?? NO_EDITS,
    update: (key: string, patch: Partial<SentenceEdits>) =>
      setEdits((all) => new Map(all).set(key, { ...NO_EDITS, ...all.get(key), ...patch })),
  }
}
