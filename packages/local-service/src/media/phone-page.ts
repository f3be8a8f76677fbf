import { readFileSync } from 'node:fs'

import { websitePage } from '../accounts/website-page.ts'
import type { Answer } from '../server/answer.ts'

type Texts = Record<'title' | 'hint' | 'choose' | 'sending' | 'sent' | 'failed' | 'closed', string>

const TEXTS = JSON.parse(
  readFileSync(new URL('../../content/phone-page.json', import.meta.url), 'utf8'),
) as Record<string, Texts>

const senderOf = (texts: Texts): string => `
  const texts = ${JSON.stringify(texts)}
  const input = document.querySelector('input')
  document.querySelector('button').onclick = () => input.click()
  input.onchange = () => {
    for (const file of input.files) send(file)
    input.value = ''
  }
  async function send(file) {
    const row = document.querySelector('ul').appendChild(document.createElement('li'))
    const show = (text) => (row.textContent = file.name + ' · ' + text)
    show(texts.sending)
    const url = new URL(location.href)
    url.searchParams.set('fileName', file.name)
    const headers = { 'content-type': file.type || 'application/octet-stream' }
    const answer = await fetch(url, { method: 'POST', headers, body: file }).catch(() => undefined)
    show(answer?.ok ? texts.sent : answer?.status === 410 ? texts.closed : texts.failed)
  }`

/** The website's page behind the editor's QR code. */
export function phonePage(asked: string | undefined, isOpen: boolean): Answer {
  const language = asked && Object.hasOwn(TEXTS, asked) ? asked : 'en'
  const texts = TEXTS[language]!
  const form = `
    <p>${texts.hint}</p>
    <input type="file" accept="image/*,video/*,audio/*" multiple hidden>
    <button class="button">${texts.choose}</button>
    <ul aria-live="polite"></ul>
    <script>${senderOf(texts)}</script>`
  return websitePage(`<h1>${texts.title}</h1>${isOpen ? form : `<p>${texts.closed}</p>`}`, language)
}
