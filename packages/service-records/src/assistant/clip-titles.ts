import type { ForeseenResult } from './brief.ts'

/** In characters; a long message must not be searched for a longer one. */
export const LONGEST_TITLE = 200

const COUNT = / \(\d{1,2}\)$/

/** What a clip is called that others are called like, without its number among these */
export function uncounted(title: string): string
export function uncounted(title?: string | null): string | undefined
export function uncounted(title?: string | null): string | undefined {
  return title?.replace(COUNT, '')
}

/** What somebody has written, as a title */
export const titleIn = (written: string): string =>
  written.replace(/\s+/g, ' ').trim().slice(0, LONGEST_TITLE)

/** A clip with the title that somebody has written for it, which its picture shows, too */
export function calledBy(clip: ForeseenResult, written: string): ForeseenResult {
  const title = titleIn(written)
  return title === '' || title === uncounted(clip.title)
    ? clip
    : { ...clip, title, headline: title, isNamed: true }
}

type Finished = { projectId: string; title: string | null; isNamed?: boolean }

/** Finished clips are called as their owner has called them, whatever a plan has told before that. */
export const inOwnTitles = (results: ForeseenResult[], projects: Finished[]): ForeseenResult[] =>
  results.map((each) => {
    const own = projects.find(({ projectId, isNamed }) => isNamed && projectId === each.projectId)
    return own?.title ? { ...each, title: own.title } : each
  })

/** Whether somebody has written another title for a clip than it has */
export const isCalledAnew = (
  { title, isNamed }: Pick<ForeseenResult, 'title' | 'isNamed'>,
  before: { title?: string | null },
): boolean => isNamed === true && uncounted(title) !== uncounted(before.title)
