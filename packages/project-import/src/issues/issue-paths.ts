import type { ImportIssue } from './import-issue.ts'

/** From a path of the reader's renumbered document to the stored path it came from. */
export type IssuePathMap = Map<string, string>

const IDENTIFIER = /^[A-Za-z_$][\w$]*$/

export function joinIssuePath(parent: string, member: string): string {
  if (!IDENTIFIER.test(member)) return `${parent}[${JSON.stringify(member)}]`
  return parent === '' ? member : `${parent}.${member}`
}

export function remapIssuePaths(
  issues: readonly ImportIssue[],
  pathMap: IssuePathMap,
): ImportIssue[] {
  return issues.map((issue) => {
    const path = issue.path ? storedPathOf(issue.path, pathMap) : undefined
    return path === undefined ? issue : { ...issue, path }
  })
}

/** The longest mapped prefix wins, so a moved clip's own entry beats that of its moved layer. */
function storedPathOf(path: string, pathMap: IssuePathMap): string | undefined {
  for (let end = path.length; end > 0; end--) {
    if (end < path.length && path[end] !== '.' && path[end] !== '[') continue
    const stored = pathMap.get(path.slice(0, end))
    if (stored !== undefined) return stored + path.slice(end)
  }
  return undefined
}
