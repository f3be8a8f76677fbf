import type { Moment } from './moment.ts'

const COUNT = / \(\d{1,2}\)$/

export const uncounted = (title?: string | null): string | undefined => title?.replace(COUNT, '')

/** Results that are called the same are counted, also where more or fewer of them were before. */
export const withTitlesCounted = (moments: Moment[]): Moment[] => {
  const titles = moments.map(({ title }) => uncounted(title)!)
  return moments.map((moment, at) => {
    const title = titles[at]!
    const before = titles.slice(0, at).filter((each) => each === title).length
    const isAlone = before === 0 && !titles.includes(title, at + 1)
    return { ...moment, title: isAlone ? title : `${title} (${before + 1})` }
  })
}
