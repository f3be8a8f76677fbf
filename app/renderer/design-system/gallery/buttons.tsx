/*
 * Lays out a static sheet of buttons, icon buttons, icons, brand marks and spinners so their looks
 * can be compared side by side. The constant lists drive the larger rows by mapping, while sizes
 * and special states are written out in place. Nothing here holds state or handles a click, so the
 * same props give the same picture on each render.
 */
import { DownloadIcon, PlusIcon, SparklesIcon, Trash2Icon } from 'lucide-react'

import { InstagramIcon, TikTokIcon, TwitchIcon, YouTubeIcon } from '../brand-icons.tsx'
import { Button, IconButton } from '../button/button.tsx'
import { Icon } from '../icon.tsx'
import { Spinner } from '../spinner.tsx'
import { Row, Sheet } from './sheet.tsx'

/**
 * One row per entry in the first sheet, and the inner loop of the "over pictures" row, so a new
 * variant appears in both places: it adds seven buttons to the first and two to the second.
 */
const VARIANTS = ['solid', 'outline', 'ghost', 'tinted', 'link'] as const
/**
 * Crossed with the five variants this gives 35 small buttons. Each name serves as React key, prop
 * and visible caption, so entries must be unique.
 */
const INTENTS = ['main', 'basic', 'success', 'alert', 'danger', 'info', 'neutral'] as const
/**
 * Kept apart from INTENTS because these are shown on a coloured backdrop instead of the plain
 * sheet. Both loops flatten into one list of ten siblings, so the key joins the two names, as in
 * "surfacesolid"; the intent alone would repeat five times.
 */
const INTENTS_OVER_PICTURES = ['surface', 'overlay'] as const
/**
 * Passed as an intent without a variant, so these buttons take Button's default one. The as const
 * on these lists keeps the entries as literal types instead of widening them to string.
 */
const GRADIENTS = [
  'main-gradient',
  'secondary-gradient',
  'terciary-gradient',
  'agent-gradient',
] as const

/**
 * The loading state appears with and without loadingText to show both captions. Icon buttons have
 * no text inside, so each one carries an aria-label as its accessible name.
 */
export function Buttons() {
  return (
    <>
      <Sheet title="Button">
        {VARIANTS.map((variant) => (
          <Row key={variant} label={variant}>
            {INTENTS.map((intent) => (
              <Button key={intent} size="sm" variant={variant} intent={intent}>
                {intent}
              </Button>
            ))}
          </Row>
        ))}
        <Row label="over pictures">
          <div className="flex gap-3 rounded-extra-large bg-[linear-gradient(100deg,#2c3e63,#7a4b6f)] p-3 text-white">
            {INTENTS_OVER_PICTURES.flatMap((intent) =>
              VARIANTS.map((variant) => (
                <Button key={intent + variant} size="sm" variant={variant} intent={intent}>
                  {variant}
                </Button>
              )),
            )}
          </div>
        </Row>
        <Row label="gradients">
          {GRADIENTS.map((intent) => (
            <Button key={intent} size="sm" intent={intent}>
              <SparklesIcon />
              {intent}
            </Button>
          ))}
        </Row>
        <Row label="sizes">
          {(['sm', 'md', 'lg'] as const).map((size) => (
            <Button key={size} size={size}>
              <DownloadIcon />
              Export video
            </Button>
          ))}
          <Button shape="pill">Pill</Button>
          <Button shape="square">Square</Button>
        </Row>
        <Row label="states">
          <Button disabled>Disabled</Button>
          <Button isLoading>Export video</Button>
          <Button isLoading loadingText="Exporting…">
            Export video
          </Button>
          <Button variant="tinted" intent="basic" aria-pressed>
            Pressed
          </Button>
          <Button variant="tinted" intent="basic" asChild>
            <a href="#link">A link</a>
          </Button>
        </Row>
      </Sheet>
      <Sheet title="Icon button, icon, spinner">
        <Row label="icon button">
          {(['xs', 'sm', 'md', 'lg'] as const).map((size) => (
            <IconButton key={size} size={size} aria-label="Add">
              <PlusIcon />
            </IconButton>
          ))}
          <IconButton variant="solid" intent="main" shape="pill" aria-label="Add">
            <PlusIcon />
          </IconButton>
          <IconButton variant="ghost" intent="neutral" aria-label="Add">
            <PlusIcon />
          </IconButton>
          <IconButton variant="ghost" intent="danger" aria-label="Delete">
            <Trash2Icon />
          </IconButton>
          <IconButton isLoading aria-label="Add">
            <PlusIcon />
          </IconButton>
        </Row>
        <Row label="icon">
          {(['xs', 'sm', 'md', 'lg', 'xl'] as const).map((size) => (
            <Icon key={size} size={size}>
              <SparklesIcon />
            </Icon>
          ))}
          {(['muted', 'main', 'success', 'alert', 'error'] as const).map((intent) => (
            <Icon key={intent} size="md" intent={intent}>
              <SparklesIcon />
            </Icon>
          ))}
        </Row>
        <Row label="brands">
          <YouTubeIcon />
          <TwitchIcon />
          <InstagramIcon />
          <TikTokIcon />
        </Row>
        <Row label="spinner">
          {(['xs', 'sm', 'md', 'lg'] as const).map((size) => (
            <Spinner key={size} size={size} />
          ))}
          <Spinner size="md" intent="main" isBackgroundVisible />
          <Spinner size="md" intent="success" />
          <Spinner size="md" intent="error" label="Loading" />
        </Row>
      </Sheet>
    </>
  )
}
