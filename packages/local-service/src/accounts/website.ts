import { type Answer, Refusal } from '../server/answer.ts'
import { readForm } from '../server/request.ts'
import type { Route } from '../server/route-table.ts'
import type { Accounts } from './accounts.ts'
import type { Authentication } from './authentication.ts'
import { escapedHtml, websitePage } from './website-page.ts'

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
      `<button name="email" value="${escapedHtml(email)}">${escapedHtml(username)}
        <small>${escapedHtml(email)}</small></button>`,
  )
  return websitePage(`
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
  websitePage(`
    <h1>You are signed in</h1>
    <p>Kavrix opens by itself. If it doesn't, use the button.</p>
    <p><a class="button" href="kavrix://auth?code=${code}">Open Kavrix</a></p>
    <script>location.href = document.querySelector('a').href</script>`)
