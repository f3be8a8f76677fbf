/*
 * Provides the settings as pages of their own for windows below desktop width. Each page hands its
 * content to SettingsLayout, which goes by the window: a desktop window is sent home, a phone
 * shows either the list or one page, and the widths between show both side by side. The account,
 * connections and help pages also report that they were viewed; the index page does not.
 */
import { type ReactNode, useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { Navigate, useNavigate, useSearchParams } from 'react-router'

import { useIsBelowDesktop, useIsDesktopWidth, useIsPhone } from '../../design-system/index.ts'
import { RECONNECT_PARAM } from '../../features/connections/index.ts'
import { useAppPaths } from '../../foundation/locale/index.ts'
import { AppPageLayout } from '../../shell/page/index.ts'
import { HelpCenter } from '../help-center.tsx'
import { PageBackBar, type SettingsPage, trackSettingsViewed } from '../settings-kit/index.ts'
import { AccountSection } from './account-section.tsx'
import { SettingsNavigation } from './settings-navigation.tsx'

/**
 * On a phone no page is open here, so the layout shows the list alone and leaves AccountSection
 * out. Other windows get the account page beside the list.
 */
export function SettingsIndexPage() {
  const { t } = useTranslation('layout')
  const isPhone = useIsPhone()
  return (
    <SettingsLayout page={isPhone ? undefined : 'account'} title={t('user_menu.account')}>
      <AccountSection />
    </SettingsLayout>
  )
}

export function SettingsAccountPage() {
  const { t } = useTranslation('layout')
  useTrackSettingsPage('account')
  return (
    <SettingsLayout page="account" title={t('user_menu.account')}>
      <AccountSection isTitleInTopBar />
    </SettingsLayout>
  )
}

/** Its content belongs to publishing and is handed in. */
export function SettingsConnectionsPage({ children }: { children: ReactNode }) {
  const { t } = useTranslation('settings')
  const reconnect = useSearchParams()[0].get(RECONNECT_PARAM)
  // Only this parameter is carried along. Reading it decodes it, so it has to be encoded again:
  // 'you%26tube' is read as 'you&tube' and written back as 'you%26tube', while a bare & would
  // begin another parameter.
  const search = reconnect ? `?${new URLSearchParams({ [RECONNECT_PARAM]: reconnect })}` : ''
  useTrackSettingsPage('connections')
  return (
    <SettingsLayout page="connections" title={t('modal.connections.title')} homeSearch={search}>
      {children}
    </SettingsLayout>
  )
}

export function SettingsHelpPage() {
  const { t } = useTranslation('settings')
  useTrackSettingsPage('help')
  return (
    <SettingsLayout page="help" title={t('modal.help_center.title')}>
      <HelpCenter isTitleInTopBar />
    </SettingsLayout>
  )
}

type SettingsLayoutProps = {
  /**
   * Undefined stands for the list with no page open.
   */
  page: SettingsPage | undefined
  title: string
  /** Wide windows have the dialog instead and go home, with this query. */
  homeSearch?: string
  children: ReactNode
}

function SettingsLayout({ page, title, homeSearch = '', children }: SettingsLayoutProps) {
  const { t } = useTranslation('layout')
  const { home, settings } = useAppPaths()
  const navigate = useNavigate()
  const [isWide, isPhone] = [useIsDesktopWidth(), useIsPhone()]
  const settingsTitle = t('user_menu.settings')
  // This return has to stay below the hooks, since resizing the window would otherwise change how
  // many of them run. With replace, going back from home does not land here and get redirected
  // again.
  if (isWide) return <Navigate to={home + homeSearch} replace />
  // An open page has a phone's screen to itself: the list and the mobile header give way to the
  // back bar.
  const isContentAlone = isPhone && page !== undefined
  // Replaces the page's own history entry, as the links of the list do.
  const back = () => void navigate(settings, { replace: true })
  // One frame for all widths: the content keeps its state when the window changes.
  return (
    <AppPageLayout
      mobileHeaderTitle={settingsTitle}
      alwaysShowMobileTitle
      showMobileHeader={!isContentAlone}
      topBar={
        isContentAlone && <PageBackBar title={title} backLabel={settingsTitle} onBack={back} />
      }
    >
      <div className="mx-auto grid max-w-230 grid-cols-1 items-start gap-8 md:grid-cols-[minmax(232px,272px)_minmax(0,1fr)]">
        {!isContentAlone && (
          <div className="md:sticky md:top-0">
            <SettingsNavigation activePage={page} />
          </div>
        )}
        {page && children}
      </div>
    </AppPageLayout>
  )
}

function useTrackSettingsPage(page: SettingsPage): void {
  const isCompact = useIsBelowDesktop()
  // Reports nothing while the window is not compact, and runs again when it becomes so or the page
  // changes.
  useEffect(() => {
    if (isCompact) trackSettingsViewed(page)
  }, [isCompact, page])
}
