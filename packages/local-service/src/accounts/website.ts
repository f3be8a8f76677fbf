import { type Answer, page, Refusal } from '../server/answer.ts'
import { readForm } from '../server/request.ts'
import type { Route } from '../server/route-table.ts'
import type { Accounts } from './accounts.ts'
import type { Authentication } from './authentication.ts'

const SIGN_IN_PATH = '/desktop/sign-in'
const EMAIL_PATTERN = /^[^\s@]+@[^\s@]+$/

/** The website's page on which a person signs the desktop application in. */
export const createWebsiteRoutes = (
  accounts: Accounts,
  authentication: Authentication,
): Route[] => [
  { method: 'GET', path: SIGN_IN_PATH, answer: () => signInPage(accounts) },
  {
    method: 'POST',
    path: SIGN_IN_PATH,
    answer: async (request) => {
      const form = await readForm(request)
      const email = form.get('email') ?? ''
      if (!EMAIL_PATTERN.test(email)) throw new Refusal(400, 'InvalidEmailException')
      const { userId } = await accounts.enter(email, form.get('name') ?? '')
      return handoffPage(authentication.createHandoffCode(userId))
    },
  },
]

function signInPage(accounts: Accounts): Answer {
  const known = accounts.all().map(
    ({ email, username }) =>
      `<button name="email" value="${escaped(email)}">${escaped(username)}
        <small>${escaped(email)}</small></button>`,
  )
  return document(`
    <h1>Sign in to Kavrix</h1>
    <p>This is the local service. Any address will do; a new one opens a new account.</p>
    <form method="post">${known.join('')}</form>
    <form method="post">
      <label>Name <input name="name" value="Alex Rivera"></label>
      <label>E-mail <input name="email" type="email" value="alex@kavrix.test" required></label>
      <button>Continue</button>
    </form>`)
}

const handoffPage = (code: string): Answer =>
  document(`
    <h1>You are signed in</h1>
    <p>Kavrix opens by itself. If it doesn't, use the button.</p>
    <p><a class="button" href="kavrix://auth?code=${code}">Open Kavrix</a></p>
    <script>location.href = document.querySelector('a').href</script>`)

const document = (body: string): Answer =>
  page(`<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Kavrix</title>
<style>
  body { font: 16px/1.5 system-ui, sans-serif; max-width: 24rem; margin: 12vh auto; padding: 0 1rem;
    color: #17171c; background: #fafafb }
  form { display: grid; gap: .75rem; margin: 1.5rem 0 }
  label { display: grid; gap: .25rem; font-size: .875rem }
  input, button, .button { font: inherit; padding: .625rem .875rem; border-radius: .625rem;
    border: 1px solid #d5d5dd; background: #fff }
  button, .button { cursor: pointer; font-weight: 600; text-align: left; color: inherit;
    text-decoration: none; display: inline-block }
  small { display: block; font-weight: 400; color: #6a6a75 }
</style>
${body}
</html>`)

const escaped = (text: string): string =>
  text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`)
