/*
 * Drives whole sign-in attempts with a real loopback server, a local token server and a simulated
 * browser. The simulated browser reads the redirect address and the state from the consent URL and
 * calls back over HTTP, as a real one would. The token server records what it receives and answers
 * with `tokenAnswer`, which a test may replace before it starts an attempt. Failures are checked
 * as resolved results, since an attempt reports them without rejecting.
 */
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { createServer, type Server } from 'node:http'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { createGoogleSignIn, type GoogleSignInDependencies } from './google-sign-in.ts'

const CLIENT = { clientId: 'client-1', clientSecret: 'secret-1' }
const AUTHORIZATION_URL = 'https://accounts.example/o/oauth2/v2/auth'

type TokenAnswer = { status: number; body: string }

let tokenServer: Server
let tokenUrl: string
/**
 * The decoded form bodies in order of arrival. An empty list shows that no code was exchanged.
 */
let tokenRequests: URLSearchParams[]
let tokenAnswer: TokenAnswer

beforeEach(async () => {
  tokenRequests = []
  tokenAnswer = { status: 200, body: '{"id_token":"identity"}' }
  // Reads `tokenAnswer` when a request arrives, not when the server is created, so a later
  // assignment in a test still takes effect.
  tokenServer = createServer(async (request, response) => {
    const chunks = await request.toArray()
    tokenRequests.push(new URLSearchParams(Buffer.concat(chunks).toString()))
    response.writeHead(tokenAnswer.status).end(tokenAnswer.body)
  })
  // Port 0 lets the system choose a free port, which is known once the server listens.
  tokenServer.listen(0, '127.0.0.1')
  await once(tokenServer, 'listening')
  const address = tokenServer.address()
  if (!address || typeof address === 'string') throw new Error('no port')
  tokenUrl = `http://127.0.0.1:${address.port}/token`
})

afterEach(() => {
  // `fetch` can keep a connection open for reuse; closing them all keeps the server from lingering
  // after its test.
  tokenServer.closeAllConnections()
  tokenServer.close()
})

const signInWith = (dependencies: Partial<GoogleSignInDependencies>) =>
  createGoogleSignIn({
    client: CLIENT,
    authorizationUrl: AUTHORIZATION_URL,
    tokenUrl,
    // By default the browser never comes back, so an attempt waits until it is cancelled, replaced
    // or timed out.
    openBrowser: () => Promise.resolve(),
    focusApp: () => {},
    ...dependencies,
  })

/** A person who answers Google's question; Google then sends the browser back. */
const browserThatReturnsWith =
  (answer: Record<string, string>, visited: Response[] = []) =>
  (authorizationUrl: string): Promise<void> => {
    const { searchParams } = new URL(authorizationUrl)
    const redirectUri = searchParams.get('redirect_uri') ?? ''
    // `answer` is spread last so that a test can replace the correct state, as the 'stale' row
    // below does.
    const query = new URLSearchParams({ state: searchParams.get('state') ?? '', ...answer })
    // Nobody awaits these visits, so `openBrowser` resolves before they finish. The icon request
    // goes first to show that an unrelated path gets a 404 and leaves the attempt waiting for the
    // real return.
    void fetch(`${redirectUri}/favicon.ico`)
      .then((icon) => visited.push(icon))
      .then(() => fetch(`${redirectUri}/?${query}`))
      .then((page) => visited.push(page))
    return Promise.resolve()
  }

test('trades the code of the consent for an identity token', async () => {
  const visited: Response[] = []
  const opened: URL[] = []
  let focused = 0
  const googleSignIn = signInWith({
    openBrowser: (url) => {
      opened.push(new URL(url))
      return browserThatReturnsWith({ code: 'code-1' }, visited)(url)
    },
    focusApp: () => focused++,
  })

  await expect(googleSignIn.signIn()).resolves.toEqual({
    kind: 'signed-in',
    idToken: 'identity',
    clientId: 'client-1',
  })

  const asked = Object.fromEntries(opened[0]?.searchParams ?? [])
  expect(asked).toMatchObject({
    client_id: 'client-1',
    response_type: 'code',
    scope: 'openid email profile',
    code_challenge_method: 'S256',
    access_type: 'online',
    prompt: 'select_account',
  })
  // The exchange has to repeat the redirect address of the consent request, port included.
  const exchange = Object.fromEntries(tokenRequests[0] ?? [])
  expect(exchange).toMatchObject({
    grant_type: 'authorization_code',
    code: 'code-1',
    client_secret: 'secret-1',
    redirect_uri: asked.redirect_uri,
  })
  // Redoes the token endpoint's own check: the SHA-256 of the verifier sent now must equal the
  // challenge sent with the consent request.
  const challenge = createHash('sha256')
    .update(exchange.code_verifier ?? '')
    .digest('base64url')
  expect(challenge).toBe(asked.code_challenge)
  // The sign-in can resolve before the simulated browser has noted its last page, hence the
  // polling.
  await expect
    .poll(() => visited.map((page) => page.status), { timeout: 20_000 })
    .toEqual([404, 200])
  expect(focused).toBe(1)
})

test('an authorization gives the code and its verifier without spending the code', async () => {
  const googleSignIn = signInWith({ openBrowser: browserThatReturnsWith({ code: 'code-2' }) })
  const request = { scopes: ['https://scopes.example/upload'], offline: true }

  // The verifier has 43 characters because 32 random bytes take 43 base64url characters without
  // padding.
  await expect(googleSignIn.authorize(request)).resolves.toEqual({
    kind: 'authorized',
    code: 'code-2',
    codeVerifier: expect.stringMatching(/^[\w-]{43}$/),
    redirectUri: expect.stringMatching(/^http:\/\/127\.0\.0\.1:\d+$/),
    clientId: 'client-1',
  })
  // The caller gets the code unspent: the token server saw no request.
  expect(tokenRequests).toEqual([])
})

// The second row also carries a code, which shows that an error wins over it. The third has a code
// but the wrong state, so the code is not used.
test.each([
  [{ error: 'access_denied' }, 'cancelled', 'The user declined the Google consent'],
  [{ error: 'server_error', code: 'x' }, 'google-refused', 'Google answered server_error'],
  [{ state: 'stale', code: 'x' }, 'state-mismatch', 'The browser came back from another attempt'],
])('a return with %o fails as %s', async (answer, code, message) => {
  const googleSignIn = signInWith({ openBrowser: browserThatReturnsWith(answer) })
  const result = await googleSignIn.signIn()
  expect(result).toEqual({ kind: 'failed', failure: { code, message } })
})

// Success needs both a good status and an `id_token`: the first row lacks the token, the second
// the status, and the third is not even JSON.
test.each<[TokenAnswer, string]>([
  [{ status: 200, body: '{"access_token":"only"}' }, '200'],
  [{ status: 400, body: '{"id_token":"identity"}' }, '400'],
  [{ status: 502, body: 'Bad gateway' }, '502'],
])('a token answer %o is a refusal', async (answer, status) => {
  tokenAnswer = answer
  const googleSignIn = signInWith({ openBrowser: browserThatReturnsWith({ code: 'code-3' }) })
  const message = `Google refused the sign-in code (HTTP ${status})`
  const result = await googleSignIn.signIn()
  expect(result).toEqual({ kind: 'failed', failure: { code: 'google-refused', message } })
})

// Starting the second attempt aborts the first. When the first then cleans up, it must leave the
// second registered as the running one, or the `cancel` below would reach nothing and `second`
// would stay pending until its timeout.
test('a new attempt takes the place of the waiting one, and can be cancelled', async () => {
  const googleSignIn = signInWith({})
  const cancelled = {
    kind: 'failed',
    failure: { code: 'cancelled', message: 'The Google consent was cancelled in the app' },
  }
  const first = googleSignIn.signIn()
  const second = googleSignIn.authorize({ scopes: ['https://scopes.example/a'], offline: false })
  await expect(first).resolves.toEqual(cancelled)
  googleSignIn.cancel()
  await expect(second).resolves.toEqual(cancelled)
})

// The short limit replaces the default of five minutes. The rejected `fetch` shows that the
// loopback server was closed along with the attempt.
test('an attempt that nobody finishes ends, and its address no longer answers', async () => {
  let redirectUri = ''
  const googleSignIn = signInWith({
    consentTimeoutMs: 50,
    openBrowser: (url) => {
      redirectUri = new URL(url).searchParams.get('redirect_uri') ?? ''
      return Promise.resolve()
    },
  })
  await expect(googleSignIn.signIn()).resolves.toMatchObject({ failure: { code: 'timeout' } })
  await expect(fetch(redirectUri)).rejects.toThrow()
})

// A missing client and a browser that fails to open both end in a resolved failure. The plain
// error of the second keeps its message and gets the code 'network'.
test('reports what kept an attempt from starting', async () => {
  const unconfigured = signInWith({ client: undefined })
  expect(unconfigured.isAvailable).toBe(false)
  await expect(unconfigured.signIn()).resolves.toMatchObject({
    failure: { code: 'not-configured' },
  })

  const withoutBrowser = signInWith({
    openBrowser: () => Promise.reject(new Error('No browser is installed')),
  })
  await expect(withoutBrowser.signIn()).resolves.toEqual({
    kind: 'failed',
    failure: { code: 'network', message: 'No browser is installed' },
  })
})
