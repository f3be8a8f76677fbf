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

type Titled = { title: string; isNamed?: boolean }

/** What a clip is called by itself: in a title that somebody has written, a number counts nothing. */
export const nameOf = ({ title, isNamed }: Titled): string => (isNamed ? title : uncounted(title))

/** What somebody has written, as a title */
export const titleIn = (written: string): string =>
  written.replace(/\s+/g, ' ').trim().slice(0, LONGEST_TITLE)

/** A clip with the title that somebody has written for it, which its picture shows, too */
export function calledBy(clip: ForeseenResult, written: string): ForeseenResult {
  const title = titleIn(written)
  return title === '' || title === nameOf(clip)
    ? clip
    : { ...clip, title, headline: title, isNamed: true }
}

type Finished = { projectId: string; title: string | null; isNamed?: boolean }

/** What the owner of a finished clip has called it: it keeps that, whatever a plan has told before. */
export function ownTitleOf(
  { projectId: own }: Pick<ForeseenResult, 'projectId'>,
  projects: Finished[],
): string | undefined {
  const named = projects.find(({ projectId, isNamed }) => isNamed && projectId === own)
  return named?.title || undefined
}

export const inOwnTitles = (results: ForeseenResult[], projects: Finished[]): ForeseenResult[] =>
  results.map((each) => {
    const title = ownTitleOf(each, projects)
    return title ? { ...each, title } : each
  })

/** Whether somebody has written another title for a clip than it has */
export const isCalledAnew = (
  { title, isNamed }: Pick<ForeseenResult, 'title' | 'isNamed'>,
  before: { title: string; isNamed?: boolean },
): boolean => isNamed === true && title !== nameOf(before)
