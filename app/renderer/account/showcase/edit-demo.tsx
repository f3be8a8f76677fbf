/*
 * Shows a take before and after an edit, with a radio group to choose among the looks. The chosen
 * look lives in the state of `EditDemo`; the source card reads its take details from it, and the
 * picker receives it with the setter. Choosing a radio sends the whole look object up, and the new
 * state then comes back down to swap both videos, their offset and the card's data together. The
 * picker keeps no selection of its own, so the card and the slider cannot disagree.
 */
import { WandSparklesIcon } from 'lucide-react'
import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { BeforeAfterSlider } from '../../design-system/index.ts'
import { EDIT_LOOK_SLUGS, type EditLook, editLookOf } from '../demos/index.ts'
import { DemoSection, DemoSourceCard } from './demo-section.tsx'

/**
 * The slider is keyed by look, so this start position applies again after every change of look,
 * not just when the page opens.
 */
const LOOK_SLIDER_START = 35

export function EditDemo() {
  const { t } = useTranslation('workspace')
  // Runs as an initializer, so the look picked without a slug is looked up for the first render
  // and later choices are not overwritten.
  const [look, setLook] = useState(() => editLookOf())
  return (
    <DemoSection
      icon={<WandSparklesIcon aria-hidden />}
      title={t('demos.page.edit_title')}
      aside={t('demos.edit.looks', { total: EDIT_LOOK_SLUGS.length })}
      className="max-w-[max(28rem,(100cqh-13.5rem)*1.406+3.25rem)]"
    >
      <DemoSourceCard
        title={t('demos.edit.take_title')}
        detail={t('demos.edit.take_detail')}
        durationSeconds={look.takeDurationSeconds}
        thumbnailUrl={look.takeThumbnailUrl}
        className="max-sm:hidden"
      />
      <EditLookPicker chosen={look} onChange={setLook} />
    </DemoSection>
  )
}

function EditLookPicker({
  chosen,
  onChange,
}: {
  chosen: EditLook
  onChange: (look: EditLook) => void
}) {
  const { t } = useTranslation()
  // Radios with the same name exclude one another in the browser. A generated name keeps two
  // pickers on one page from clearing each other's choice.
  const group = useId()
  return (
    <div className="grid gap-4 sm:grid-cols-[2fr_3fr]">
      <div className="mx-auto w-full max-sm:max-w-[max(11rem,(100cqh-7.4rem-(100cqw-6.6rem)*0.2963)*0.5625)]">
        <BeforeAfterSlider
          key={chosen.slug}
          beforeSrc={chosen.takeVideoUrl}
          afterSrc={chosen.videoUrl}
          afterOffsetMs={chosen.editOffsetMs}
          beforeLabel={t('workspace:demos.edit.before')}
          afterLabel={t('workspace:demos.edit.after')}
          sliderLabel={t('workspace:demos.edit.slider')}
          startPosition={LOOK_SLIDER_START}
        />
      </div>
      <div
        role="radiogroup"
        aria-label={t('workspace:demos.edit.looks', { total: EDIT_LOOK_SLUGS.length })}
        className="grid grid-cols-6 gap-2 sm:grid-cols-3 sm:grid-rows-2 sm:gap-3"
      >
        {EDIT_LOOK_SLUGS.map(editLookOf).map((look) => (
          <label key={look.slug} className="group flex cursor-pointer flex-col gap-1.5">
            <input
              type="radio"
              name={group}
              aria-label={t(look.nameKey)}
              checked={look.slug === chosen.slug}
              onChange={() => onChange(look)}
              className="peer sr-only"
            />
            <span className="relative flex-1 overflow-hidden rounded-extra-large bg-wash/8 outline-offset-2 outline-main peer-checked:outline-2 peer-focus-visible:outline-3 peer-focus-visible:outline-focus max-sm:aspect-9/16">
              <img
                src={look.thumbnailUrl}
                alt=""
                width={240}
                height={180}
                loading="lazy"
                className="absolute inset-0 size-full object-cover transition-transform duration-200 group-hover:scale-103"
              />
            </span>
            <span
              aria-hidden
              className="text-caption font-medium text-on-surface-muted peer-checked:text-on-surface max-sm:hidden"
            >
              {t(look.nameKey)}
            </span>
          </label>
        ))}
      </div>
    </div>
  )
}
