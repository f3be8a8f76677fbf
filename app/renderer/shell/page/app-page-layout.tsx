/*
 * Lays out a signed-in page as a column: optional mobile header, top bar, the scrolling content
 * and, on narrow windows, room for the bottom navigation. `AppPageLayout` decides whether the page
 * can be shown at all, and `SignedInPage` draws it. The content element is also the one whose
 * scrolling reveals the mobile title, so its ref is shared with `useTitleOnScroll`. The bottom
 * navigation is fixed to the window, which is why the column holds an empty block of the same
 * height.
 */
import { type CSSProperties, type ReactNode, useEffect, useRef, useState } from 'react'

import { cn, useIsDesktopWidth } from '../../design-system/index.ts'
import { useSession } from '../../foundation/session/index.ts'
import { useSidebarBesidePage } from '../sidebar/index.ts'
import { BottomNavigation } from './bottom-navigation.tsx'
import { MobileHeader } from './mobile-header.tsx'
import { useSignedInUser } from './use-signed-in-user.ts'
import { WaitingForService } from './waiting-for-service.tsx'

export type AppPageLayoutProps = {
  children: ReactNode
  className?: string
  style?: CSSProperties
  mobileHeaderAction?: ReactNode
  /**
   * Has an effect only together with a title or an action; without both there is no header to
   * show.
   */
  showMobileHeader?: boolean
  /**
   * Matters for a header with just an action, since one with a title is sticky anyway.
   */
  stickyMobileHeader?: boolean
  mobileHeaderTitle?: ReactNode
  /** Stands above the content and does not scroll. */
  topBar?: ReactNode
  /** Otherwise the title appears once the page has been scrolled. */
  alwaysShowMobileTitle?: boolean
  /**
   * Takes effect below the `lg` breakpoint only.
   */
  ignoreBottomPadding?: boolean
  /**
   * Removes the navigation and shrinks the room kept for it to the safe area at the bottom.
   */
  hideBottomBar?: boolean
  /** The content takes the full height and scrolls by itself. */
  fillContent?: boolean
  /**
   * Drops the padding at every width, whereas `edgeToEdgeOnMobile` does so below `lg`.
   */
  isEdgeToEdge?: boolean
  edgeToEdgeOnMobile?: boolean
}

/** The frame of a signed-in page: the sidebar on wide windows, header and bottom bar on narrow ones. */
export function AppPageLayout(props: AppPageLayoutProps) {
  const { isAuthenticated } = useSession()
  const user = useSignedInUser()
  // Without a session nothing is drawn. A session whose user is not there yet gets the waiting
  // screen, so `SignedInPage` and its hooks mount only once there is a user.
  if (!isAuthenticated) return null
  return user ? <SignedInPage {...props} /> : <WaitingForService />
}

function SignedInPage({
  children,
  className,
  style,
  mobileHeaderAction,
  showMobileHeader = true,
  stickyMobileHeader = false,
  mobileHeaderTitle,
  topBar,
  alwaysShowMobileTitle = false,
  ignoreBottomPadding = false,
  hideBottomBar = false,
  fillContent = false,
  isEdgeToEdge = false,
  edgeToEdgeOnMobile = false,
}: AppPageLayoutProps) {
  const isWide = useIsDesktopWidth()
  const hasHeader = showMobileHeader && Boolean(mobileHeaderTitle || mobileHeaderAction)
  const { scroller, isTitleShown } = useTitleOnScroll(mobileHeaderTitle, alwaysShowMobileTitle)
  useSidebarBesidePage('rail')

  return (
    <div className="flex h-dvh min-w-0 flex-1 flex-col overflow-hidden">
      <main className={cn('flex min-h-0 min-w-0 flex-1 flex-col', className)} style={style}>
        {!isWide && hasHeader && (
          <MobileHeader
            title={mobileHeaderTitle}
            action={mobileHeaderAction}
            isSticky={stickyMobileHeader || Boolean(mobileHeaderTitle)}
            isTitleShown={isTitleShown}
          />
        )}
        {topBar}
        <div
          ref={scroller}
          className={cn(
            'min-h-0 flex-1 overflow-x-hidden p-6',
            fillContent
              ? 'overflow-y-hidden'
              : 'overflow-y-auto overscroll-contain [scrollbar-gutter:stable]',
            ignoreBottomPadding && 'max-lg:pb-0',
            edgeToEdgeOnMobile && 'max-lg:p-0',
            isEdgeToEdge && 'p-0',
          )}
        >
          <div className={fillContent ? 'h-full' : 'min-h-full'}>{children}</div>
          {!fillContent && <div aria-hidden className="h-(--toast-room)" />}
        </div>
        {!isWide && (
          <div
            className={cn(
              'shrink-0',
              hideBottomBar
                ? 'h-[env(safe-area-inset-bottom)]'
                : 'h-[calc(var(--spacing-bottom-bar)+env(safe-area-inset-bottom))]',
            )}
          />
        )}
      </main>
      {!isWide && !hideBottomBar && <BottomNavigation />}
    </div>
  )
}

/**
 * The title shows beyond this distance: at a `scrollTop` of 80 it is still hidden, at 81 it
 * appears.
 */
const TITLE_AFTER_PX = 80

/**
 * Listens on the page's own scroller. Scrolling inside the content does not bubble up to it, so a
 * page with `fillContent` needs `isAlwaysShown` to have its title seen.
 */
function useTitleOnScroll(title: ReactNode, isAlwaysShown: boolean) {
  const scroller = useRef<HTMLDivElement>(null)
  const [isScrolled, setScrolled] = useState(false)
  // Reduced to a boolean so that a title passed as a new element on each render does not attach
  // the listener again.
  const isFollowing = Boolean(title) && !isAlwaysShown
  useEffect(() => {
    const element = scroller.current
    if (!element || !isFollowing) return
    const follow = () => setScrolled(element.scrollTop > TITLE_AFTER_PX)
    element.addEventListener('scroll', follow, { passive: true })
    return () => {
      element.removeEventListener('scroll', follow)
      // Forgets the position when following ends, so that a title is not left showing from an
      // earlier scroll.
      setScrolled(false)
    }
  }, [isFollowing])
  return { scroller, isTitleShown: isAlwaysShown || isScrolled }
}
