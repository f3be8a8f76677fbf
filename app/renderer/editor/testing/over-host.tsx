/*
 * Supplies a test host to the render function in `children`, inside services that start from fixed
 * defaults.
 */
import { type ReactNode, useSyncExternalStore } from 'react'

import { type EditorHost, type EditorServices, EditorServicesProvider } from '../host/index.ts'
import type { TestHost } from './test-host.ts'

const TEST_SERVICES: EditorServices = {
  mediaStorage: { kind: 'cloud' },
  user: null,
  updateUser: () => {},
}

type OverHostProps = {
  of: TestHost
  services?: Partial<EditorServices>
  children: (host: EditorHost) => ReactNode
}

/** Renders a surface again with every new host, as the editor does. */
export function OverHost({ of, services, children }: OverHostProps) {
  // `getHost` must return the same object until something changes, or React would see a new
  // snapshot on every check.
  const host = useSyncExternalStore(of.subscribe, of.getHost)
  return (
    <EditorServicesProvider services={{ ...TEST_SERVICES, ...services }}>
      {children(host)}
    </EditorServicesProvider>
  )
}
