/*
 * Composes social badges with two rows each: a Lottie clip that holds the plate, the seal, the
 * icon and the handle, and above it a text clip with the label. An entry only picks words, colours
 * and a corner radius, and `bar` or `stack` lays them out. The icon is read from disk
 * synchronously during composing, so a missing icon file throws when its badge is asked for and
 * not on import. Parts enter in turn because their delays grow from the seal to the handle.
 */
import { readFileSync } from 'node:fs'

import {
  animatedTextOf,
  arrive,
  COLOURS,
  grow,
  labelClip,
  lottieClip,
  visit,
  widen,
} from './animated-text.ts'
import { assetLayer, box, disc, fill, type Pair, shapeLayer, stroke, textLayer } from './lottie.ts'

const { ink, accent, sun, mint, paper, slate, violet } = COLOURS

const ICON_SIDE = 96
/** The editor finds the icon by this prefix, in the asset's id and in its layer's name. */
const ICON_ID = 'icon_platform'

type Badge = {
  icon: string
  label: string
  handle: string
  radius: number
  colours: Record<'plate' | 'seal' | 'icon' | 'handle' | 'label', string> & { edge?: string }
}

type IconFile = { assets: [{ layers: [{ shapes: { ty: string }[] }] }] }

/**
 * Takes the first layer of the file's first asset and gives its top-level fills the badge's
 * colour. Other shapes, including fills nested in a group, keep what the file says.
 */
function iconAssetOf(key: string, colour: string) {
  const url = new URL(`../../../content/static/icons/${key}.json`, import.meta.url)
  const [layer] = (JSON.parse(readFileSync(url, 'utf8')) as IconFile).assets[0].layers
  const shapes = layer.shapes.map((shape) =>
    shape.ty === 'fl' ? { ...shape, c: fill(colour).c } : shape,
  )
  return { id: ICON_ID, layers: [{ ...layer, shapes }] }
}

/**
 * Goes into a Lottie text layer, hence other field names than in `labelLook`, which styles a text
 * clip. `room` lets a longer handle spread both ways from its centre.
 */
const handleLook = (colour: string, room: Pair) => ({
  family: 'Poppins',
  weight: 700,
  size: 60,
  colour,
  room,
})

const labelLook = (fill: string) => ({
  fontFamily: 'Poppins',
  fontWeight: '600',
  fontSize: 28,
  letterSpacing: 0.14,
  fill,
})

/**
 * Starts five frames after the seal, so that the icon appears on it. At 80 percent the 96 wide
 * icon measures about 77.
 */
const iconLayer = (at: Pair, percent: number) =>
  assetLayer(ICON_ID, ICON_SIDE, { at, scale: visit<Pair>([0, 0], [percent, percent], 5) })

/** The icon at the left, the words beside it. */
function bar({ icon, label, handle, radius, colours }: Badge) {
  // Listed before the fill, so the outline is drawn over it. An empty list leaves no trace in the
  // plate.
  const edge = colours.edge ? [stroke(colours.edge, 6)] : []
  // The box's middle is 290 right of the layer's position, so the plate covers 10 to 770 and
  // widens out of the seal's centre instead of its own.
  const plate = [box([760, 180], radius, [290, 0]), ...edge, fill(colours.plate)]
  // The seal sits 20 inside the plate's edge, so a radius smaller by 20 keeps the corners
  // parallel: 90 gives 70, a full circle at this size. A radius of 20 would leave 0, so 8 is the
  // least.
  const seal = [box([140, 140], Math.max(8, radius - 20)), fill(colours.seal)]
  const layers = [
    shapeLayer('Plate', plate, { at: [100, 100], scale: widen(3) }),
    shapeLayer('Seal', seal, { at: [100, 100], scale: grow() }),
    iconLayer([100, 100], 80),
    textLayer(
      'Handle',
      handle,
      handleLook(colours.handle, [270, 270]),
      arrive([462, 144], [-24, 0], 10),
    ),
  ]
  return animatedTextOf(
    lottieClip([780, 200], layers, [iconAssetOf(icon, colours.icon)]),
    labelClip(label, [462, 62], labelLook(colours.label)),
  )
}

/** The icon on top, the words under it. */
function stack({ icon, label, handle, radius, colours }: Badge) {
  // The stroke is centred on the disc's rim and lies under the seal's fill, so its outer 12 show
  // as a border in the plate's colour where the seal rises above the plate.
  const ring = stroke(colours.plate, 24)
  const layers = [
    shapeLayer('Plate', [box([640, 250], radius), fill(colours.plate)], {
      at: [330, 245],
      scale: widen(3),
    }),
    shapeLayer('Seal', [disc(180), fill(colours.seal), ring], { at: [330, 112], scale: grow() }),
    iconLayer([330, 112], 100),
    textLayer(
      'Handle',
      handle,
      handleLook(colours.handle, [290, 290]),
      arrive([330, 326], [0, 18], 10),
    ),
  ]
  return animatedTextOf(
    lottieClip([660, 380], layers, [iconAssetOf(icon, colours.icon)]),
    labelClip(label, [330, 244], labelLook(colours.label)),
  )
}

export const SOCIAL_BADGES = {
  'follow-pill': () =>
    bar({
      icon: 'ig',
      label: 'FOLLOW FOR MORE',
      handle: '@yourname',
      radius: 90,
      colours: { plate: paper, seal: accent, icon: paper, handle: ink, label: accent },
    }),
  'subscribe-bar': () =>
    bar({
      icon: 'yt',
      label: 'SUBSCRIBE',
      handle: 'Your channel',
      radius: 32,
      colours: { plate: ink, seal: accent, icon: paper, handle: paper, label: sun },
    }),
  'live-now': () =>
    bar({
      icon: 'tw',
      label: 'WATCH ME LIVE',
      handle: 'yourstream',
      radius: 20,
      colours: { plate: violet, seal: paper, icon: violet, handle: paper, label: sun },
    }),
  'visit-site': () =>
    bar({
      icon: 'web',
      label: 'LEARN MORE',
      handle: 'yoursite.com',
      radius: 90,
      colours: { plate: sun, edge: ink, seal: ink, icon: sun, handle: ink, label: slate },
    }),
  'profile-card': () =>
    stack({
      icon: 'tt',
      label: 'FIND ME HERE',
      handle: '@yourname',
      radius: 40,
      colours: { plate: ink, seal: mint, icon: ink, handle: paper, label: mint },
    }),
  'join-in': () =>
    stack({
      icon: 'x',
      label: 'JOIN THE TALK',
      handle: '@yourname',
      radius: 24,
      colours: { plate: paper, seal: ink, icon: paper, handle: ink, label: violet },
    }),
}
