import { useTranslation } from 'react-i18next'

import { Switch } from '../../design-system/index.ts'
import { scrollIntoView } from './delivery-fields.tsx'
import { OptionCheckCard } from './publish-fields.tsx'

export type Disclosure = {
  disclosureEnabled: boolean
  discloseBrand: boolean
  discloseBrandedContent: boolean
}

const NO_DISCLOSURE: Disclosure = {
  disclosureEnabled: false,
  discloseBrand: false,
  discloseBrandedContent: false,
}

export type BrandDisclosureFieldsProps = {
  value: Disclosure
  onChange: (value: Disclosure) => void
  /** The visibility had to change for branded content. */
  isVisibilitySwitched: boolean
}

export function BrandDisclosureFields({
  value,
  onChange,
  isVisibilitySwitched,
}: BrandDisclosureFieldsProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const { disclosureEnabled, discloseBrand, discloseBrandedContent } = value
  return (
    <section className="flex flex-col gap-2">
      <label className="flex cursor-pointer items-center justify-between gap-4">
        <span>
          <span className="block text-body-2 font-medium">{t('disclose_section_label')}</span>
          <span className="block text-caption text-on-surface-muted">
            {t('disclose_switch_label')}
          </span>
        </span>
        <Switch
          checked={disclosureEnabled}
          onCheckedChange={(isOn) => onChange({ ...NO_DISCLOSURE, disclosureEnabled: isOn })}
        />
      </label>
      {disclosureEnabled && (
        <div ref={scrollIntoView} className="flex scroll-mb-5 flex-col gap-2">
          <OptionCheckCard
            label={t('disclose_your_brand')}
            hint={t('disclose_your_brand_desc')}
            checked={discloseBrand}
            onChange={(isChecked) => onChange({ ...value, discloseBrand: isChecked })}
          />
          <OptionCheckCard
            label={t('disclose_branded_content')}
            hint={t('disclose_branded_content_desc')}
            checked={discloseBrandedContent}
            onChange={(isChecked) => onChange({ ...value, discloseBrandedContent: isChecked })}
          />
          <div role="status" className="text-caption text-on-surface-muted">
            {discloseBrandedContent && <p>{t('tiktok.label_paid_partnership')}</p>}
            {discloseBrand && !discloseBrandedContent && (
              <p>{t('tiktok.label_promotional_content')}</p>
            )}
            {!discloseBrand && !discloseBrandedContent && (
              <p>{t('validation_brand_content_required')}</p>
            )}
            {isVisibilitySwitched && (
              <p ref={scrollIntoView} className="scroll-mb-5 text-alert">
                {t('tiktok.branded_visibility_switched')}
              </p>
            )}
          </div>
        </div>
      )}
    </section>
  )
}
