import { nameOf, uncounted } from '@kavrix/service-records'

export { uncounted }

type Titled = { title: string; isNamed?: boolean }

/**
 * Results that are called the same are counted, also where more or fewer of them were before. Versions of one clip are told
 * apart by their shapes, and whatever somebody has named is called just that.
 */
export function withTitlesCounted<Shown extends Titled>(
  moments: Shown[],
  contentOf: (moment: Shown) => string,
): Shown[] {
  const alike = Map.groupBy(moments, nameOf)
  return moments.map((moment) => {
    const title = nameOf(moment)
    const contents = [...new Set(alike.get(title)!.map(contentOf))]
    const isCounted = contents.length > 1 && !moment.isNamed
    const number = contents.indexOf(contentOf(moment)) + 1
    return { ...moment, title: isCounted ? `${title} (${number})` : title }
  })
}
