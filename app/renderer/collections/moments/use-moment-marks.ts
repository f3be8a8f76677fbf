import { useState } from 'react'

import type { HighlightMoment } from '../../foundation/api/index.ts'

/** A set of moments that lives as long as its component. */
export function useMomentMarks() {
  const [ids, setIds] = useState<readonly string[]>([])
  return {
    has: ({ momentId }: HighlightMoment) => ids.includes(momentId),
    add: ({ momentId }: HighlightMoment) => setIds((all) => [...all, momentId]),
    remove: ({ momentId }: HighlightMoment) => setIds((all) => all.filter((id) => id !== momentId)),
  }
}
