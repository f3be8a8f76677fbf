/**
 * How many messages about clips lead to just the clips that are right. Run with
 * `node bench/clip-messages.ts [FILE …]`, where the files are marked conversations: without any,
 * those that no network has learnt. With `--failures` it tells each message that went wrong.
 */
import { fork } from 'node:child_process'
import { join, resolve } from 'node:path'
import { parseArgs } from 'node:util'

import type { JudgedMessage } from './clip-messages/judge-scene.ts'
import { TRAINING } from './clip-messages/notation.ts'
import { reportFailures, reportShares } from './clip-messages/report.ts'

/**
 * Customers have written what stands in `u1` to `u6`, `u8` and `ub`; `u7` holds what anybody writes
 * on an ordinary day, `u9` several wishes in one message, and `ua` both, with corrections of plans.
 */
const UNLEARNT = 'e f u1 u2 u3 u4 u5 u6 u7 u8 u9 ua ub'.split(' ').map((name) => `${name}.txt`)

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { failures: { type: 'boolean' } },
})

/** Each file has a process of its own, so that they are judged side by side. */
function judgedIn(file: string): Promise<JudgedMessage[]> {
  const path = resolve(TRAINING, 'conversations', file)
  const child = fork(join(import.meta.dirname, 'clip-messages/file-process.ts'), [path])
  return new Promise((settle, fail) => {
    child.once('message', (judged) => settle(judged as JudgedMessage[]))
    child.once('exit', () => fail(new Error(`${file} was not judged to its end`)))
  })
}

const files = positionals.length > 0 ? positionals : UNLEARNT
const judged = (await Promise.all(files.map(judgedIn))).flat()
if (values.failures) reportFailures(judged)
reportShares(judged)
