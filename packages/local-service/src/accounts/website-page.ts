import { type Answer, page } from '../server/answer.ts'

/** One page of the website around its content, which must already be safe HTML. */
export const websitePage = (body: string, language = 'en'): Answer =>
  page(`<!doctype html>
<html lang="${language}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Kavrix</title>
<link rel="icon" href="data:,">
<style>
  body { font: 16px/1.5 system-ui, sans-serif; max-width: 24rem; margin: 12vh auto; padding: 0 1rem;
    color: #17171c; background: #fafafb }
  form { display: grid; gap: .75rem; margin: 1.5rem 0 }
  label { display: grid; gap: .25rem; font-size: .875rem }
  input, button, .button { font: inherit; padding: .625rem .875rem; border-radius: .625rem;
    border: 1px solid #d5d5dd; background: #fff }
  button, .button { cursor: pointer; font-weight: 600; text-align: left;
    text-decoration: none; display: inline-block }
  label ~ button, .button { text-align: center }
  label + button, .button { background: #17171c; color: #fff }
  small { display: block; font-weight: 400; color: #6a6a75 }
</style>
${body}
</html>`)

export const escapedHtml = (text: string): string =>
  text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`)
