export { ConfiguredGoogleOAuthProvider } from './google-oauth-provider.tsx'
export { clearHandoffTokensFromUrl } from './handoff-address.ts'
export { isInternalAccount } from './internal-account.ts'
export {
  SessionProvider,
  type SessionProviderProps,
  type SessionValue,
  USER_QUERY_KEY,
  useSession,
  useUser,
  type UserValue,
} from './session-provider.tsx'
