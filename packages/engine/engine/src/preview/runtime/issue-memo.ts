import type { PreviewIssue } from '../intent/index.ts'

export type IssueMemo = Map<string, { origin: unknown; issue: PreviewIssue }>

/** A problem that has not changed keeps its record, so that listeners see no change. */
export const raiseIssue = (
  memo: IssueMemo,
  key: string,
  origin: unknown,
  describe: () => PreviewIssue,
): PreviewIssue => {
  const known = memo.get(key)
  if (known && known.origin === origin) return known.issue
  const issue = describe()
  memo.set(key, { origin, issue })
  return issue
}
