import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import { Navigate } from 'react-router'

import { isMissingOnboarding } from '../../account/welcome/onboarding-state.ts'
import { HorizonGlow } from '../../design-system/index.ts'
import { useSharedAttachments } from '../../features/attachments/index.ts'
import { useAppPaths } from '../../foundation/locale/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import { AppPageLayout } from '../../shell/page/index.ts'
import { RecordChatEntry, useRecordChatAddress } from '../../studio/record-chat/index.ts'
import { HomeComposer, useDesktopComposer } from '../composer/index.ts'
import { HomeProjectsSection } from './home-projects-section.tsx'

/** A keystroke in the composer must not redraw the tiles. */
const ProjectsSection = memo(HomeProjectsSection)

export function HomePage() {
  const { user } = useUser()
  const paths = useAppPaths()
  // One frame for all tries to reach the service, so that it can tell that they take long.
  if (!user) return <AppPageLayout>{null}</AppPageLayout>
  if (isMissingOnboarding(user)) return <Navigate to={paths.welcome} replace />
  return <HomeScreen />
}

function HomeScreen() {
  const { t } = useTranslation('workspace', { keyPrefix: 'home' })
  const { user } = useUser()
  const composer = useDesktopComposer(useSharedAttachments()!)
  const recordChat = useRecordChatAddress()
  if (recordChat.isOpen) return <RecordChatEntry onClose={recordChat.close} />
  const name = user?.username.trim().split(/\s+/)[0]
  return (
    <AppPageLayout fillContent isEdgeToEdge>
      <div className="scrollbar-hidden h-full overflow-x-hidden overflow-y-auto [container-type:size]">
        <div className="relative">
          <HorizonGlow hasBase />
          {/* The dark theme's light heading would not read on the glow's pale rim. */}
          <div className="absolute inset-x-0 top-0 h-[80cqh] from-background via-background/65 dark:bg-linear-to-b" />
          <section className="relative flex min-h-[calc(100cqh-66px)] flex-col items-center justify-center gap-8 px-6 py-12">
            <h1 className="max-w-full text-center text-display text-balance wrap-anywhere xl:text-[2.5rem] xl:leading-12 xl:tracking-[-0.03em]">
              {name ? t('title_named', { name }) : t('title')}
            </h1>
            <HomeComposer
              composer={composer}
              creatorType={user?.preferences?.contentType}
              onRecord={recordChat.open}
            />
          </section>
          <ProjectsSection />
        </div>
      </div>
      {/* Where the head of the projects is at first; by itself, it would take notices along. */}
      <div aria-hidden className="toasts-above relative -top-16.5" />
    </AppPageLayout>
  )
}
