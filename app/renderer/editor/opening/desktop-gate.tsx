/*
 * Shows its children once the screen has had enough room, and a notice with a link home whenever
 * it has not. Children that were mounted before stay mounted under the notice but are inert, so
 * their state survives a window that is made small for a while.
 */
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import { Button } from '../../design-system/index.ts'
import { useAppPaths } from '../../foundation/locale/index.ts'
import { useLacksDesktopRoom } from '../host/index.ts'

/** Keeps small screens out. An editor that is open already is only covered: it keeps its work. */
export function DesktopGate({ children }: { children: ReactNode }) {
  const lacksRoom = useLacksDesktopRoom()
  // Starts false on a small screen, so the children are not mounted at all until there is room. It
  // never goes back to false.
  const [hasOpened, setOpened] = useState(!lacksRoom)
  // Setting state while rendering makes React render again at once. The check on `hasOpened` keeps
  // that from looping.
  if (!lacksRoom && !hasOpened) setOpened(true)
  return (
    <>
      {hasOpened && <div inert={lacksRoom}>{children}</div>}
      {lacksRoom && <EditorDesktopOnly />}
    </>
  )
}

function EditorDesktopOnly() {
  const { t } = useTranslation('common')
  const { home } = useAppPaths()
  return (
    <main className="fixed inset-0 z-sticky grid place-items-center overflow-y-auto bg-background p-6">
      <div className="flex max-w-sm flex-col items-center text-center">
        <img src="/images/icons/desktop.svg" alt="" width={200} height={200} />
        <h1 className="text-headline-1">{t('editor_desktop_only.title')}</h1>
        <p className="mt-2 text-body-2 text-on-surface-muted">
          {t('editor_desktop_only.description')}
        </p>
        <Button asChild size="lg" className="mt-8 w-full min-w-50">
          <Link to={home}>{t('editor_desktop_only.go_home')}</Link>
        </Button>
      </div>
    </main>
  )
}
