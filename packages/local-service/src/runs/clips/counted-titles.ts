import type { Moment } from './moment.ts'

const COUNT = / \(\d+\)$/

/** Results of which nobody can tell more than their video's name are counted. */
export const counted = (moments: Moment[]): Moment[] =>
  moments.map((moment) => {
    const alike = moments.filter(({ title }) => title === moment.title)
    const count = alike.length > 1 ? ` (${alike.indexOf(moment) + 1})` : ''
    return { ...moment, title: `${moment.title}${count}` }
  })

export const uncounted = (title?: string | null): string | undefined => title?.replace(COUNT, '')
