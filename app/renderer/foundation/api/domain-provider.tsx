/*
 * Hands a domain down the React tree through a context, and throws where a screen has no provider
 * above it.
 */
import { createContext, type ReactNode, useContext, useMemo } from 'react'

import type { Domain } from './domain.ts'

const DomainContext = createContext<{ domain: Domain } | null>(null)

export function DomainProvider({ domain, children }: { domain: Domain; children: ReactNode }) {
  // The same object as long as the domain stays, so a new render of the provider alone does not
  // render its consumers again.
  const value = useMemo(() => ({ domain }), [domain])
  return <DomainContext value={value}>{children}</DomainContext>
}

export function useDomain(): { domain: Domain } {
  const value = useContext(DomainContext)
  if (!value) throw new Error('useDomain must be used within a DomainProvider')
  return value
}
