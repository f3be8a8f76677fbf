const ITEM = /(?<=^|[\s(])(\d)[).] (?=\S)/g

/** Where a text counts its own items: "1. the flood, 2. the goat", but not "scene 4. The goat" */
export function itemsNumberedIn(text: string): RegExpExecArray[] {
  const items = [...text.matchAll(ITEM)]
  const isList = items.length > 1 && items.every(([, number], at) => Number(number) === at + 1)
  return isList ? items : []
}
