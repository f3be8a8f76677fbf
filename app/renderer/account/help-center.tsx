/*
 * Builds the help page from a fixed table of questions, grouped by category, with a contact line
 * below. The table holds only keys; the texts come from the translations, filled with the brand
 * name and the support address. Which questions are open is one piece of state shared by the
 * accordions of all categories.
 */
import { InfoIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Accordion,
  AccordionContent,
  AccordionItem,
  AccordionTrigger,
  SettingsGroup,
  SettingsGroupHeading,
  TranslatedRichText,
} from '../design-system/index.ts'
import { getAppConfig, PRODUCT_NAME } from '../foundation/configuration/index.ts'
import { type SettingsPageProps, SettingsSectionHeader } from './settings-kit/index.ts'

/**
 * Pairs each category with its questions. The literal names kept by as const let the translation
 * keys built from them be checked by type. A question's name must be unique across categories,
 * because the open ones are held in one list.
 */
const helpCenterCategories = [
  ['getting_started', ['how_works', 'clips_vs_video_editing', 'video_formats', 'import_sources']],
  ['features', ['export_quality', 'publish_directly']],
  ['privacy', ['delete_account']],
] as const

export function HelpCenter({ isTitleInTopBar }: SettingsPageProps) {
  const { t } = useTranslation('settings', { keyPrefix: 'modal.help_center' })
  // A change in one accordion replaces the whole list, which the others read as well.
  const [openItems, setOpenItems] = useState<string[]>([])
  // Passed to the description, the questions and the contact line alike, so they name the same
  // brand and address.
  const names = { brand: PRODUCT_NAME, email: getAppConfig().SUPPORT_EMAIL }
  return (
    <div className="flex flex-col gap-5">
      <SettingsSectionHeader
        title={t('title')}
        description={t('description', names)}
        isTitleInTopBar={isTitleInTopBar}
      />
      {helpCenterCategories.map(([category, items]) => (
        <section key={category} className="flex flex-col gap-2">
          <SettingsGroupHeading>{t(`categories.${category}`)}</SettingsGroupHeading>
          <Accordion size="sm" tone="quiet" value={openItems} onValueChange={setOpenItems}>
            {items.map((item) => (
              <AccordionItem key={item} value={item}>
                <AccordionTrigger>{t(`faq.${item}.question`, names)}</AccordionTrigger>
                <AccordionContent className="whitespace-pre-line">
                  {t(`faq.${item}.answer`, names)}
                </AccordionContent>
              </AccordionItem>
            ))}
          </Accordion>
        </section>
      ))}
      <SettingsGroup>
        <p className="flex items-center gap-2.5 px-3.5 py-3 text-body-2">
          <InfoIcon aria-hidden className="size-4 shrink-0 text-on-surface-muted" />
          <span className="min-w-0 wrap-anywhere">
            <TranslatedRichText
              textKey="settings:modal.help_center.contact"
              values={names}
              elements={{ MailTo: <SupportLink email={names.email} /> }}
            />
          </span>
        </p>
      </SettingsGroup>
    </div>
  )
}

/** The desktop opens no mail program, so a press also selects the address, ready to be copied. */
function SupportLink({ email }: { email: string }) {
  // A click still follows the mailto address, as the handler does not prevent it.
  // selectAllChildren marks just the text of this link.
  return (
    <a
      href={`mailto:${email}`}
      draggable={false}
      onClick={({ currentTarget }) => getSelection()?.selectAllChildren(currentTarget)}
      className="focus-ring rounded-medium font-medium text-main-variant select-all"
    >
      {email}
    </a>
  )
}
