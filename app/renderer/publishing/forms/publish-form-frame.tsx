/*
 * The shell of a publish form: a header with a back button and the account, a scrolling middle for
 * the fields and a footer for the submit button. Submitting runs the caller's onSubmit first and
 * then moves to the first field marked invalid. The small parts below the frame fill its header
 * and footer.
 */
import { ArrowLeftIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { Avatar, AvatarFallback, AvatarImage, IconButton } from '../../design-system/index.ts'

export type PublishingAccount = { name: string; avatarUrl: string }

export type PublishFormFrameProps = {
  title: string
  account?: PublishingAccount
  subtitle?: string
  onBack: () => void
  onSubmit: () => void
  /** Notices and the submit button, which stay in view while the fields scroll. */
  footer: ReactNode
  children: ReactNode
}

/**
 * noValidate turns off the browser's own checks, which could otherwise stop the submit event
 * before onSubmit runs. Enter is held back only in input elements, so it still breaks lines in a
 * textarea and still works on a focused button.
 */
export function PublishFormFrame({
  title,
  account,
  subtitle,
  onBack,
  onSubmit,
  footer,
  children,
}: PublishFormFrameProps) {
  const { t } = useTranslation('common')
  return (
    <form
      noValidate
      className="flex min-h-0 flex-1 flex-col"
      onSubmit={(event) => {
        event.preventDefault()
        // Read now, because currentTarget is cleared once the event has been handled, before the
        // callback below runs.
        const form = event.currentTarget
        onSubmit()
        // Waits for the next frame so that errors caused by onSubmit can be rendered first. The
        // search takes the first match in document order, and preventScroll keeps the focus from
        // undoing the centring.
        requestAnimationFrame(() => {
          const invalid = form.querySelector<HTMLElement>('[aria-invalid=true]')
          invalid?.scrollIntoView({ block: 'center' })
          invalid?.focus({ preventScroll: true })
        })
      }}
      // A post cannot be taken back, so Enter in a field does not send it.
      onKeyDown={(event) =>
        event.key === 'Enter' && event.target instanceof HTMLInputElement && event.preventDefault()
      }
    >
      {/* As high as the dialog's own close button. */}
      <header className="-mt-3 flex items-center gap-3 pr-10 pb-4">
        <IconButton
          variant="tinted"
          intent="basic"
          size="sm"
          aria-label={t('navigation.back')}
          onClick={onBack}
        >
          <ArrowLeftIcon />
        </IconButton>
        {account && <AccountAvatar account={account} />}
        <div className="min-w-0">
          <h2 tabIndex={-1} className="truncate text-body-1 font-semibold outline-none">
            {title}
          </h2>
          {subtitle && <p className="truncate text-caption text-on-surface-muted">{subtitle}</p>}
        </div>
      </header>
      <div className="-mx-6 flex min-h-0 flex-1 flex-col gap-4 overflow-y-auto pt-1 pr-3.5 pb-5 pl-6 [scrollbar-gutter:stable] *:shrink-0">
        {children}
      </div>
      <footer className="toasts-left -mx-6 flex items-center justify-end gap-4 border-t border-outline px-6 pt-4">
        {footer}
      </footer>
    </form>
  )
}

/**
 * Spreading the name splits it by code points, so an emoji at its start is not cut in half. An
 * empty name gives no initial, and an empty URL leaves only the fallback.
 */
export function AccountAvatar({ account: { name, avatarUrl } }: { account: PublishingAccount }) {
  return (
    <Avatar className="size-9">
      {avatarUrl && <AvatarImage src={avatarUrl} alt="" />}
      <AvatarFallback className="text-caption">{[...name][0]?.toUpperCase()}</AvatarFallback>
    </Avatar>
  )
}

export function FooterNotice({ children }: { children: ReactNode }) {
  return <div className="flex-1 text-caption text-on-surface-muted">{children}</div>
}

/**
 * The children are optional because the TikTok footer passes these links as bare elements to
 * TranslatedRichText.
 */
export function PolicyLink({ href, children }: { href: string; children?: ReactNode }) {
  return (
    <a
      href={href}
      target="_blank"
      rel="noopener noreferrer"
      className="focus-ring rounded-medium text-main-variant underline underline-offset-2"
    >
      {children}
    </a>
  )
}
