/*
 * Explains in a dialog, with numbered steps, a warning and a picture, what to change in the Twitch
 * stream settings. The parent owns the open state; the confirm button and the dialog's own closing
 * both report through onOpenChange. The texts come from translations, while the picture is chosen
 * separately from the interface language.
 */
import { useTranslation } from 'react-i18next'

import {
  AlertBanner,
  Button,
  ResponsiveDialog,
  TranslatedRichText,
} from '../../../design-system/index.ts'
import { TWITCH_STREAM_SETTINGS_URL } from '../links/index.ts'

/**
 * The order here is the order of the numbered list, and each entry is also the last part of a
 * translation key, so a new step needs a text under the same name.
 */
const STEPS = ['step_1', 'step_2', 'step_3', 'step_4'] as const

/**
 * Passed unchanged to every step. The link opens in a new window, with noopener and noreferrer so
 * that the opened page gets neither a handle on this one nor its address.
 */
const STEP_ELEMENTS = {
  bold: <strong className="font-semibold" />,
  settings: (
    <a
      href={TWITCH_STREAM_SETTINGS_URL}
      target="_blank"
      rel="noopener noreferrer"
      className="focus-ring rounded-medium font-semibold text-main underline underline-offset-2"
    />
  ),
}

/**
 * Picks the folder of the picture, which is either "es" or "en". Only the part before the first
 * hyphen counts: "es-MX" gives "es", while "pt-BR" gives "en", so a language without its own
 * picture still gets one.
 */
const twitchGuideLanguage = (tag: string): string => (tag.split('-')[0] === 'es' ? 'es' : 'en')

export function TwitchVodGuideDialog({
  open,
  onOpenChange,
}: {
  open: boolean
  onOpenChange: (open: boolean) => void
}) {
  const { t, i18n } = useTranslation('setup', { keyPrefix: 'twitch_vod_guide' })
  return (
    <ResponsiveDialog
      open={open}
      onOpenChange={onOpenChange}
      title={t('title')}
      closeButtonAriaLabel={t('close')}
      contentSize="lg"
      overlayBackdropBlur
      raiseAboveModal
      nested={2}
    >
      <p aria-hidden className="pr-10 text-headline-2">
        {t('title')}
      </p>
      <p className="mt-1 text-body-2 text-on-surface-muted">{t('description')}</p>
      <div className="-mx-6 mt-4 flex min-h-0 flex-col gap-3 overflow-y-auto px-6 py-1">
        <AlertBanner role="group" className="flex-col items-start gap-2 px-4">
          <h3 className="font-semibold">{t('steps_heading')}</h3>
          <ol className="flex list-decimal flex-col gap-1 pl-5 marker:text-on-surface-muted">
            {STEPS.map((step) => (
              <li key={step}>
                <TranslatedRichText
                  textKey={`setup:twitch_vod_guide.${step}`}
                  elements={STEP_ELEMENTS}
                />
              </li>
            ))}
          </ol>
        </AlertBanner>
        <AlertBanner role="note" intent="alert">
          {t('warning')}
        </AlertBanner>
        <img
          src={`/images/twitch/${twitchGuideLanguage(i18n.language)}/vod-streams.svg`}
          alt={t('image_alt')}
          width={1024}
          height={576}
          className="w-full rounded-panel border border-outline"
        />
      </div>
      <Button size="sm" className="mt-4 self-end px-5" onClick={() => onOpenChange(false)}>
        {t('confirm')}
      </Button>
    </ResponsiveDialog>
  )
}
