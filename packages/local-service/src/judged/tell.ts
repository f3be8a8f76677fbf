import { readFileSync } from 'node:fs'

import { judge, linesOf, type Verdict } from './judge.ts'

const VERDICTS: Verdict[] = ['right', 'asked', 'said', 'misread', 'more', 'opposite']

/** `npx node packages/local-service/src/judged/tell.ts [FILE…]` tells how many are read right. */
const named = process.argv.slice(2)
const files = named.length > 0 ? named : ['first-messages.txt', 'corrections.txt']
for (const file of files) {
  const path = named.length > 0 ? file : new URL(file, import.meta.url)
  const judged = linesOf(readFileSync(path, 'utf8')).map(judge)
  for (const { conversation, verdict, wrong, answer } of judged) {
    if (verdict === 'right') continue
    console.log(`${verdict.padEnd(9)}${conversation}  [${wrong.join(', ')}]`)
    console.log(`         ${answer.text.replaceAll('\n', ' ')} (${answer.plan ?? 'no plan'})`)
  }
  const told = VERDICTS.map(
    (verdict) => `${judged.filter((each) => each.verdict === verdict).length} ${verdict}`,
  )
  console.log(`${file}: ${told.join(', ')}`)
}
