import { type CookieStore, createDomain, type Domain } from '../foundation/api/index.ts'
import { startAgainSignedOut } from './signed-out.ts'

/** Stands for the page's one `Domain`, which is built when something of it is first asked for. */
export function createLazyDomain(
  cookie: CookieStore | undefined,
  create: () => Domain = () =>
    createDomain({ cookie, callbacks: { onSessionRejected: () => startAgainSignedOut() } }),
): Domain {
  let domain: Domain | undefined
  return new Proxy({} as Domain, {
    get: (_target, property) => {
      domain ??= create()
      const value: unknown = Reflect.get(domain, property, domain)
      const isMethod = typeof value === 'function' && !Object.hasOwn(domain, property)
      return isMethod ? value.bind(domain) : value
    },
  })
}
