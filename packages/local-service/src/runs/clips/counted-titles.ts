import { uncounted } from '@kavrix/service-records'

export { uncounted }

/** Results that are called the same are counted, also where more or fewer of them were before. */
export const withTitlesCounted = <Shown extends { title: string }>(moments: Shown[]): Shown[] => {
  const titles = moments.map(({ title }) => uncounted(title))
  return moments.map((moment, at) => {
    const title = titles[at]!
    const before = titles.slice(0, at).filter((each) => each === title).length
    const isAlone = before === 0 && !titles.includes(title, at + 1)
    return { ...moment, title: isAlone ? title : `${title} (${before + 1})` }
  })
}
