import { NuqsTestingAdapter } from 'nuqs/adapters/testing'
import type { ReactNode } from 'react'
import { vi } from 'vitest'

import { AssistantUploadsProvider, UnsentMessages } from '../../features/conversations/index.ts'
import {
  type AssistantContext,
  type BrandRecord,
  type Conversation,
  createDomain,
  type Domain,
  type MediaContext,
  type Session,
  type User,
} from '../../foundation/api/index.ts'
import {
  type DesktopApp,
  DesktopAppContext,
  WEB_PAGE_APP,
} from '../../foundation/desktop-app/index.ts'
import { SessionProvider } from '../../foundation/session/index.ts'
import { WorkspaceShell } from '../../shell/page/index.ts'
import { SidebarProvider } from '../../shell/sidebar-state/index.ts'
import { createHeldLibrary } from '../../shell/testing/held-library.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'

const thread = {
  conversationId: 'c',
  title: 'Trip',
  messages: [],
  resources: [],
  activeRunId: null,
}

type Surroundings = {
  desktopApp?: DesktopApp
  search?: string
  sendMessage?: AssistantContext['sendMessage']
  media?: Partial<MediaContext>
  socials?: Partial<ReturnType<Domain['getSocialsContext']>>
  fields?: Partial<Conversation>
}

/** Shows a screen of the conversation "c" to a signed-in person. */
export function mountConversation(
  screen: ReactNode,
  {
    desktopApp = WEB_PAGE_APP,
    search = '',
    sendMessage,
    media,
    socials,
    fields,
  }: Surroundings = {},
) {
  const start = vi.fn(() => new Promise(() => {}))
  const get = async () => ({ ...thread, ...fields })
  const assistant = {
    get,
    listResources: async () => [],
    listSkills: async () => [],
    getBrand: async () => null,
    saveBrand: async (record: BrandRecord) => record,
    sendMessage,
    start,
  }
  const domain = {
    ...createDomain(),
    ...createHeldLibrary({ '': ['Boat'] }).domain,
    getAssistantContext: () => assistant,
    ...(media && { getMediaContext: () => media }),
    ...(socials && { getSocialsContext: () => socials }),
    getAgentRunsContext: () => ({ estimate: async () => ({}), get: () => new Promise(() => {}) }),
  } as unknown as Domain
  const mounted = mountScreen(
    <NuqsTestingAdapter hasMemory searchParams={search}>
      <SessionProvider
        initialSession={{ accessToken: 'token' } as Session}
        initialUser={{ id: 'koala', socialNetworks: {} } as User}
      >
        <SidebarProvider>
          <WorkspaceShell>
            <DesktopAppContext value={desktopApp}>
              <AssistantUploadsProvider>
                <UnsentMessages />
                {screen}
              </AssistantUploadsProvider>
            </DesktopAppContext>
          </WorkspaceShell>
        </SidebarProvider>
      </SessionProvider>
    </NuqsTestingAdapter>,
    domain,
    { path: '/assistant/:conversationId', address: '/assistant/c' },
  )
  return { ...mounted, start }
}
