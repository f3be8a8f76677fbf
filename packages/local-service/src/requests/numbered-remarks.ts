import { ORDINALS } from './words/numbers.ts'

/** "1: ", "#2 ", "clip 3 - ", at the start of a line or of a part of it */
const NUMBER =
  /(?:^|⏎|[,;.](?=\s)|(?<=\s)(?=\d\)))\s*(?:#|(?:clip|number|nr\.?|no\.?) ?)?(?<count>\d{1,2})(?:\s*(?:[:.)=]|[–—-]+>?|→)\s+|\s+(?=\p{L}))/giu

/** No list of subjects holds "fine" or "delete". */
export const isVerdict = (remark: string): boolean =>
  /: (?:ok(?:ay)?|fine|good|great|perfect|super|keep|stays?|leave|delete|out|remove)\W*$/i.test(
    remark,
  )

/** "1: keep, 2: shorter": what somebody says of each finished clip by its number, as if its name stood there. */
export function remarksIn(text: string, clips: number): string[] {
  const numbers = [...text.matchAll(NUMBER)].map(({ 0: { length }, index, groups }) => {
    return { start: index, end: index + length, place: Number(groups!.count) }
  })
  const areInOrder = numbers.every(({ place }, at) => place > (numbers[at - 1]?.place ?? 0))
  const isOfAll = numbers.length > 1 && numbers[0]!.start === 0 && numbers.at(-1)!.place <= clips
  if (!areInOrder || !isOfAll) return []
  return numbers.map(({ end, place }, at) => {
    const remark = text.slice(end, numbers[at + 1]?.start).trim()
    return `the ${ORDINALS[place - 1]} one: ${remark}`
  })
}
