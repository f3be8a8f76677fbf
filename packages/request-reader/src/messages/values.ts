const VALUES = new Map<string, number>([
  ...'one two three four five six seven eight nine ten eleven twelve'
    .split(' ')
    .map((word, at): [string, number] => [word, at + 1]),
  ...['a', 'an', 'another', 'single'].map((word): [string, number] => [word, 1]),
  ...['both', 'couple', 'pair'].map((word): [string, number] => [word, 2]),
  ...Object.entries({ half: 0.5, dozen: 12, fifteen: 15, twenty: 20, thirty: 30 }),
  ...Object.entries({ forty: 40, fifty: 50, sixty: 60, ninety: 90 }),
])

/** What a word counts for, where it is a figure. */
export function valueOf(word: string): number | undefined {
  const plain = word.toLowerCase().replaceAll(',', '.')
  return VALUES.get(plain) ?? (/^\d+(?:\.\d+)?$/.test(plain) ? Number(plain) : undefined)
}
