/*
 * Shows the components that mainly present information, such as badges, banners, progress bars,
 * avatars and accordions, with fixed sample content. One shared list of intents drives the badge
 * rows; the other sheets use short lists written in place or single examples. There is no state or
 * handler here: the accordions start from a default value and manage themselves after that.
 */
import { SparklesIcon } from 'lucide-react'

import {
  Accordion,
  AccordionContent,
  AccordionItem,
  AccordionTrigger,
  AlertBanner,
  Avatar,
  AvatarFallback,
  Badge,
  Button,
  Divider,
  Kbd,
  Meter,
  ProgressBar,
  SettingsGroup,
  SettingsGroupHeading,
  SettingsValueRow,
  ShimmerText,
  Skeleton,
} from '../index.ts'
import { Row, Sheet } from './sheet.tsx'

/**
 * Used by the badge sheet alone, where three variants times ten intents give thirty badges. The
 * alert banners map over their own list of five instead, so an intent added here does not turn up
 * there. Each entry is at once the React key, the intent prop and the visible text, which means a
 * duplicate would break the keys and a long name would widen its row.
 */
const INTENTS = [
  'main',
  'support',
  'accent',
  'basic',
  'success',
  'alert',
  'danger',
  'info',
  'neutral',
  'surface',
] as const

/**
 * The progress sheet has eight cells in four columns, so it fills two rows exactly, and one more
 * cell would start a third. One progress bar is left without a value on purpose of contrast with
 * those at 40 and 80. The avatars hold just a fallback, with names of three words, one and two, to
 * show how each length is handled. Both accordions use the same item values, which is fine because
 * each keeps its own open list; item "one" starts open, and the quiet tone is paired with the
 * small size.
 */
export function Display() {
  return (
    <>
      <Sheet title="Badge">
        {(['filled', 'outline', 'tinted'] as const).map((variant) => (
          <Row key={variant} label={variant}>
            {INTENTS.map((intent) => (
              <Badge key={intent} variant={variant} intent={intent}>
                {intent}
              </Badge>
            ))}
          </Row>
        ))}
        <Row label="sizes, gradients">
          {(['sm', 'md', 'lg'] as const).map((size) => (
            <Badge key={size} size={size} intent="main" variant="tinted">
              <SparklesIcon />
              New
            </Badge>
          ))}
          <Badge shape="rounded">Rounded</Badge>
          <Badge shape="square">Square</Badge>
          <Badge intent="main-gradient">Agent</Badge>
          <Badge intent="secondary-gradient">Agent</Badge>
          <Badge intent="terciary-gradient">Agent</Badge>
        </Row>
      </Sheet>
      <Sheet title="Alert banner">
        <div className="grid grid-cols-2 gap-3">
          {(['neutral', 'danger', 'success', 'alert', 'info'] as const).map((intent) => (
            <AlertBanner key={intent} intent={intent}>
              <span className="flex-1">The clip is ready. Publish it when you like.</span>
              <Button size="sm" variant="ghost">
                Publish
              </Button>
            </AlertBanner>
          ))}
        </div>
      </Sheet>
      <Sheet title="Progress, meter, skeleton, divider, keys">
        <div className="grid grid-cols-4 items-center gap-6">
          <ProgressBar value={40} aria-label="Upload" />
          <ProgressBar value={80} intent="success" shape="square" aria-label="Upload" />
          <ProgressBar aria-label="Upload" />
          <Meter value={12} indicatorClassName="bg-alert" aria-label="Credits" />
          <div className="flex flex-col gap-2">
            <Skeleton className="h-4 w-3/4" />
            <Skeleton className="h-4 w-1/2" />
          </div>
          <Divider />
          <Divider intent="outline-high" />
          <div className="flex items-center gap-1.5">
            <Kbd size="lg">Ctrl</Kbd>
            <Kbd>K</Kbd>
            <Kbd size="sm" variant="outline">
              Esc
            </Kbd>
            <Kbd variant="ghost">Enter</Kbd>
          </div>
        </div>
      </Sheet>
      <Sheet title="Avatar, settings, shimmer">
        <div className="grid grid-cols-3 items-start gap-6">
          <div className="flex items-center gap-3">
            <Avatar>
              <AvatarFallback name="Ana María López" />
            </Avatar>
            <Avatar variant="outline" size="md">
              <AvatarFallback name="Leo" />
            </Avatar>
            <Avatar variant="outline-gradient" size="lg">
              <AvatarFallback name="Ana López" />
            </Avatar>
          </div>
          <div className="flex flex-col gap-2">
            <SettingsGroupHeading>Account</SettingsGroupHeading>
            <SettingsGroup>
              <SettingsValueRow label="Name" value="Ana López" />
              <SettingsValueRow label="E-mail" value="ana@kavrix.test" />
            </SettingsGroup>
          </div>
          <ShimmerText className="mx-0">Finding the best moments…</ShimmerText>
        </div>
      </Sheet>
      <Sheet title="Accordion">
        <div className="grid grid-cols-2 items-start gap-6">
          {(['default', 'quiet'] as const).map((tone) => (
            <Accordion
              key={tone}
              tone={tone}
              size={tone === 'quiet' ? 'sm' : 'md'}
              defaultValue={['one']}
            >
              <AccordionItem value="one">
                <AccordionTrigger>How long may a video be?</AccordionTrigger>
                <AccordionContent>As long as you like; long ones take longer.</AccordionContent>
              </AccordionItem>
              <AccordionItem value="two">
                <AccordionTrigger>Who sees my clips?</AccordionTrigger>
                <AccordionContent>Nobody until you publish them.</AccordionContent>
              </AccordionItem>
              <AccordionItem value="three" disabled>
                <AccordionTrigger>Disabled</AccordionTrigger>
                <AccordionContent>Nothing.</AccordionContent>
              </AccordionItem>
            </Accordion>
          ))}
        </div>
      </Sheet>
    </>
  )
}
