/*
 * Decides from configuration whether an email address belongs to an internal account.
 */
import { getAppConfig } from '../configuration/index.ts'

export function isInternalAccount(
  email: string | null | undefined,
  domains: readonly string[] = getAppConfig().INTERNAL_EMAIL_DOMAINS,
): boolean {
  // A visitor without an address is not internal.
  if (!email) return false
  const address = email.trim().toLowerCase()
  return (
    domains.some((domain) => address.includes(domain)) ||
    getAppConfig().INTERNAL_ACCOUNT_EMAILS.includes(address)
  )
}
