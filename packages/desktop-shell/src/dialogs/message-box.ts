import type { ChildProcesses } from '@kavrix/processes'

import type { Question } from '../platform.ts'
import { programEnvironment } from '../program-environment.ts'

/** The box program has statuses of its own for failures and for a closed box, all outside of these. */
const FIRST_BUTTON_STATUS = 10

const escapeMarkup = (text: string): string =>
  text
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('\\', '\\\\')

const argumentsOf = (title: string, question: Question): string[] => {
  const { kind, message, detail, buttons, defaultIndex } = question
  const text = `<b>${escapeMarkup(message)}</b>${detail ? `\n\n${escapeMarkup(detail)}` : ''}`
  const numbered = buttons.map((label, index) => `--button=${label}:${FIRST_BUTTON_STATUS + index}`)
  // Enter presses the first button.
  const [usual = '', ...others] = [
    numbered[defaultIndex],
    ...numbered.filter((_, index) => index !== defaultIndex),
  ]
  return [
    `--title=${title}`,
    `--image=dialog-${kind === 'info' ? 'information' : kind}`,
    `--text=${text}`,
    '--width=440',
    '--borders=16',
    '--center',
    '--on-top',
    usual,
    ...(others as string[]),
  ]
}

/** A box that cannot be shown, or closes without an answer, gives the cancelling button. */
export const showMessageBox = (
  children: ChildProcesses,
  title: string,
  question: Question,
): Promise<number> =>
  new Promise((resolve) => {
    const box = children.spawn('yad', argumentsOf(title, question), {
      stdio: 'ignore',
      env: programEnvironment(),
    })
    box.once('error', (error) => {
      console.error('Could not show a message box', error)
      resolve(question.cancelIndex)
    })
    box.once('exit', (status) => {
      const index = (status ?? 0) - FIRST_BUTTON_STATUS
      resolve(index in question.buttons ? index : question.cancelIndex)
    })
  })
