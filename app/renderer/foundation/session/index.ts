export { ConfiguredGoogleOAuthProvider } from './google-oauth-provider.tsx'
export { clearHandoffTokensFromUrl } from './handoff-address.ts'
export { isInternalAccount } from './internal-account.ts'
export {
  SessionProvider,
  type SessionValue,
  USER_QUERY_KEY,
  useSession,
  useUser,
} from './session-provider.tsx'
