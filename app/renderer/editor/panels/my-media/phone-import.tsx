/*
 * Lets a phone hand media to the project through a link shown as a QR code. `usePhoneImportBridge`
 * ties the life of the bridge to the popover: opening one opens the other, and closing does
 * likewise. The bridge's ids come back as state, `phoneLinkOf` turns them into a link, and until
 * they are there the link is an empty string. That empty string is the one sign of "not ready"
 * that the popover goes by, for the spinner as well as for its two buttons.
 */
import { CopyIcon, SmartphoneIcon } from 'lucide-react'
import { QRCodeSVG } from 'qrcode.react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  IconButton,
  Popover,
  PopoverContent,
  PopoverPortal,
  PopoverTrigger,
  showToast,
  Spinner,
} from '../../../design-system/index.ts'
import { domainLogger } from '../../../foundation/api/index.ts'
import { getAppConfig } from '../../../foundation/configuration/index.ts'
import { openWebPage } from '../../../foundation/desktop/index.ts'
import { type EditSource, useMediaHandoffBridge } from '../../../foundation/live-events/index.ts'
import { FALLBACK_LOCALE } from '../../../foundation/locale/index.ts'

/**
 * Sizes both the code and the box around the spinner, so the popover keeps its size when the link
 * arrives.
 */
const phoneImportQrSize = 148

export function usePhoneImportBridge(
  projectId: string | undefined,
  onMediaAdded: (media: EditSource) => void,
) {
  const [open, setOpen] = useState(false)
  // The two bridge functions are kept out of the returned state, which leaves `onOpenChange` as
  // the only way for a caller to open or close the bridge.
  const { openBridge, closeBridge, ...state } = useMediaHandoffBridge({ onMediaAdded })
  function onOpenChange(isOpen: boolean): void {
    if (isOpen) openBridge()
    else closeBridge()
    setOpen(isOpen)
  }
  // `open` and `onOpenChange` come after the spread, so they win over entries of the same name in
  // the bridge's state.
  return { ...state, projectId, open, onOpenChange }
}

type PhoneImport = ReturnType<typeof usePhoneImportBridge>

/**
 * Builds the link from the bridge's state. With a language 'de' that is not the fallback, bridge
 * 'b1', handoff 'h1' and project 'p1', the path and query are
 * `/de/m/upload?code=b1&handoffId=h1&projectId=p1`. The fallback language gets no prefix.
 */
function phoneLinkOf({ bridgeId, handoffId, expiresAt, projectId }: PhoneImport, language: string) {
  if (!bridgeId || !handoffId || expiresAt === null) return ''
  const prefix = language === FALLBACK_LOCALE ? '' : `/${language}`
  // A missing project is left out of the query, since `URLSearchParams` would write it as the text
  // 'undefined'.
  const query = new URLSearchParams({ code: bridgeId, handoffId, ...(projectId && { projectId }) })
  // The path starts with a slash, so it replaces any path in `WEB_URL` and keeps only the origin.
  return new URL(`${prefix}/m/upload?${query}`, getAppConfig().WEB_URL).href
}

export function PhoneImportPopover(bridge: PhoneImport) {
  const { t, i18n } = useTranslation('studio')
  const link = phoneLinkOf(bridge, i18n.language)

  /** The local service's website is within reach of this computer's browser alone. */
  function openLink(): void {
    // Needs a link, as `new URL('')` throws; the button is disabled until there is one. Only path
    // and query are passed on, without the origin.
    const { pathname, search } = new URL(link)
    openWebPage(pathname + search).catch((error: unknown) =>
      domainLogger.error('Could not open the phone page in the browser', error),
    )
  }

  // Reports success and failure alike in a toast. The caller checks that the link is not empty,
  // because the copy button is not disabled while the link is awaited.
  function copyLink(): void {
    navigator.clipboard.writeText(link).then(
      () => showToast({ status: 'success', title: t('phone_import.copy_success') }),
      () => showToast({ status: 'error', title: t('phone_import.copy_error') }),
    )
  }

  return (
    <Popover open={bridge.open} onOpenChange={bridge.onOpenChange}>
      <PopoverTrigger asChild>
        <Button variant="tinted" intent="basic" size="sm">
          <span className="relative">
            <SmartphoneIcon aria-hidden />
            {bridge.isConnected && (
              <span className="absolute -top-0.5 -right-0.5 size-2 rounded-full bg-success" />
            )}
          </span>
          {t('phone_import.title')}
        </Button>
      </PopoverTrigger>
      <PopoverPortal>
        <PopoverContent
          align="start"
          aria-label={t('phone_import.title')}
          className="flex w-(--anchor-width) min-w-56 flex-col items-center gap-3"
        >
          <div className="rounded-extra-large border border-outline bg-white p-3 text-black">
            {link ? (
              <QRCodeSVG
                value={link}
                size={phoneImportQrSize}
                title={t('phone_import.scan_caption')}
              />
            ) : (
              <div
                className="grid place-items-center"
                style={{ width: phoneImportQrSize, height: phoneImportQrSize }}
              >
                <Spinner size="md" />
              </div>
            )}
          </div>
          <p className="text-body-2 font-semibold">{t('phone_import.scan_caption')}</p>
          <div className="flex w-full items-center rounded-field bg-neutral-container pl-3">
            <button
              type="button"
              disabled={!link}
              className="focus-ring min-w-0 flex-1 cursor-pointer truncate rounded-medium text-left text-caption text-on-surface-muted hover:underline"
              onClick={openLink}
            >
              {link}
            </button>
            <IconButton
              variant="ghost"
              intent="neutral"
              size="sm"
              aria-label={t('phone_import.copy_aria')}
              onClick={() => link && copyLink()}
            >
              <CopyIcon />
            </IconButton>
          </div>
        </PopoverContent>
      </PopoverPortal>
    </Popover>
  )
}
