/*
 * Composes a single 15-second document from three cuts of one video, with a photo, texts, a badge,
 * captions and two transitions laid over them. The table of cuts sets the timing: both the video
 * clips and their captions are derived from it, while the other spans are written by hand to fit
 * around it. Parts find each other by plain string ids, so renaming a clip means changing every
 * transition, group, caption or overlay that names it.
 */
import {
  boxOf,
  cutOf,
  DISPLAY,
  effectOf,
  type Material,
  pairsOf,
  paletteOf,
  rowOf,
  savedProjectOf,
  spanOf,
  trackOf,
} from './saved-records.ts'

export const RECAP_SECONDS = 15

const [CORAL, SAND, NAVY, CREAM] = ['#ff6b57', '#ffd166', '#12355b', '#fff8ec']
/** The editor shuffles a palette on the card of its preset, so this one names a preset. */
const BADGE_PALETTE_ID = '103'
const CENTRE = DISPLAY.width / 2
/**
 * The cuts must meet without gaps and end at the recap's length: 0 to 5, 5 to 9 (8 source seconds
 * at double speed) and 9 to 15. The keys double as ids of the clips in the main row. Using
 * satisfies checks the shape yet keeps speed known on the lake cut alone.
 */
const CUTS = {
  morning: { at: 0, source: [2, 7] },
  lake: { at: 5, source: [10, 18], speed: 2 },
  evening: { at: 9, source: [22, 28] },
} satisfies Record<string, Parameters<typeof cutOf>[2]>

/** A finished vertical clip that uses nearly everything the older editor could save. */
export function weekendRecapOf(material: Material): object {
  const split = splitScreenOf(material)
  const badge = placeBadgeOf(material)
  const transitions = [
    transitionOf('to-lake', 'morning', 'lake', 'whip_left', 0.3),
    transitionOf('to-evening', 'lake', 'evening', 'cross_zoom', 0.5),
  ]
  const layers = [
    rowOf('blurred-fill', [split.fill]),
    rowOf('main', [morningOf(material), split.owner, eveningOf(material)], {
      transitions,
      customData: pairsOf({ mainLayer: true }),
    }),
    rowOf('cells', [split.cell]),
    rowOf('pictures', [photoOf(material), starFrameOf(material)]),
    rowOf('badge-plate', [badge.plate]),
    rowOf('badge-text', [badge.text]),
    rowOf('groups', [badge.group]),
    rowOf('titles', [TITLE]),
    rowOf('captions', captionsOf(material), { customData: pairsOf({ captionLayer: true }) }),
    rowOf('transition-overlays', [ribbonsOf(material)]),
  ]
  return savedProjectOf(layers, [material.video, material.photo], {
    palette: paletteOf('weekend', [CORAL, SAND, NAVY, CREAM]),
    transitionInstances: { 'to-evening': { overlayClipId: 'ribbons' } },
  })
}

/**
 * The reach counts on both sides of the cut: 0.3 around second 5 covers 4.7 to 5.3, and 0.5 around
 * second 9 covers 8.5 to 9.5.
 */
function transitionOf(
  id: string,
  startClipId: string,
  endClipId: string,
  transitionId: string,
  reach: number,
) {
  return { id, startClipId, endClipId, transitionId, inDuration: reach, outDuration: reach }
}

function morningOf({ video }: Material): object {
  return {
    ...cutOf('morning', video, CUTS.morning),
    volumeFadeInDuration: 0.8,
    volumeFadeInCurve: 'qsin',
    filters: [{ id: 'look', filterId: 'WARM_GOLDEN', intensity: 0.7 }],
  }
}

/**
 * Shows the lake cut three times at once: as upper cell, lower cell and blurred full-frame fill.
 * The upper one keeps the id 'lake', which the transitions and captions refer to; the others get
 * ids of their own and are muted, so the sound is not tripled.
 */
function splitScreenOf({ video }: Material) {
  const cut = cutOf('lake', video, CUTS.lake)
  const linkOf = (cellId: string) => ({ groupId: 'lake', cellId, isMain: cellId === 'upper' })
  const copyOf = (cellId: string, fields: object) => ({
    ...cut,
    id: `lake-${cellId}`,
    muted: true,
    customData: pairsOf({ layoutLink: linkOf(cellId) }),
    ...fields,
  })
  // Top and bottom are rows of the 720 by 1280 source, and the crop holds what is cut off at each
  // edge. For 310 to 960 that is 310 and 320, leaving 650 rows, drawn 812.5 high at scale 1.25.
  // The cells then end at 976.25 and begin at 998.75, a narrow gap that the badge covers.
  const cellStyleOf = (y: number, top: number, bottom: number) => ({
    ...boxOf([720, bottom - top], [CENTRE, y], 1.25),
    crop: [0, top, 0, 1280 - bottom],
    cornerRadius: [40, 40, 40, 40],
  })
  // One effect blurs along a single direction, so the fill needs one across and one down.
  const blurOf = (id: string, uDirection: number[]) =>
    effectOf(id, 'background_blur', { uBlurRadius: 30, uDirection })
  return {
    owner: {
      ...cut,
      style: cellStyleOf(570, 310, 960),
      customData: pairsOf({ layoutLink: linkOf('upper') }),
    },
    cell: copyOf('lower', { style: cellStyleOf(1230, 0, 370) }),
    fill: copyOf('_bg', { effects: [blurOf('across', [1, 0]), blurOf('down', [0, 1])] }),
  }
}

function eveningOf({ video }: Material): object {
  const stops = [
    { offset: 0, color: NAVY },
    { offset: 1, color: CORAL },
  ]
  // This style replaces the full-frame one from the cut. At scale 1.2 the video measures 864 by
  // 1536, which leaves a border of the 1080 by 1920 display for the gradient.
  return {
    ...cutOf('evening', video, CUTS.evening),
    style: { ...boxOf([720, 1280], [CENTRE, 960], 1.2), cornerRadius: [56, 56, 56, 56] },
    volumeFadeOutDuration: 1.5,
    effects: [
      effectOf('dusk', 'scene_vignette', { uAmount: 0.45, uSoftness: 0.7 }),
      effectOf('outline', 'clip_stroke', { uStyle: 1, uThickness: 6, uColor: [1, 1, 1] }),
    ],
    customData: pairsOf({ sceneBackground: { kind: 'gradient', angle: 160, stops } }),
  }
}

/**
 * The same object goes into every document, so nothing may modify it. Style runs count characters
 * with the end left out: 0 to 8 is "Weekend " with its space, 8 to 13 is "recap". Change the runs
 * along with the text.
 */
const TITLE = {
  id: 'title',
  type: 'CustomTextClip',
  ...spanOf(0, 4.5),
  text: 'Weekend recap',
  style: {
    ...boxOf([860, 140], [CENTRE, 330]),
    fontFamily: 'Arial',
    fontWeight: 700,
    fontSize: 104,
    fill: CREAM,
    align: 'center',
    background: [
      {
        id: 'plate',
        kind: 'shape',
        box: {
          shape: 'rect',
          radius: 0.27,
          padding: [0.2, 0.4, 0.2, 0.4],
          rotation: 0,
          target: 'block',
        },
        fill: { color: CORAL, opacity: 1 },
        animation: { in: { kind: 'expand', direction: 'center', duration: 0.25 } },
      },
    ],
  },
  styleRuns: [
    { start: 0, end: 8, style: { fill: CREAM } },
    { start: 8, end: 13, style: { fill: NAVY } },
  ],
  textAnimators: [
    {
      id: 'rise',
      phase: 'in',
      selector: { kind: 'range', basedOn: 'chars' },
      properties: { y: 36, opacity: 0 },
      duration: 0.4,
      stagger: 0.03,
      timeGsapEase: 'power2.out',
    },
  ],
}

function photoOf({ photo }: Material): object {
  const fadeIn = {
    property: 'alpha',
    keyframes: [
      { time: 0, value: 0, easing: 'quadraticOut', space: 0 },
      { time: 1, value: 1, easing: 'quadraticOut', space: 0 },
    ],
  }
  // The track keys count from the clip's own start and end at 3.5, its duration. The first
  // vertical key repeats the 1640 of the box, so move both together.
  return {
    id: 'photo',
    type: 'image',
    mediaDataId: photo.mediaId,
    ...spanOf(1, 4.5),
    style: {
      ...boxOf([photo.width!, photo.height!], [CENTRE, 1640], 0.56),
      cornerRadius: [32, 32, 32, 32],
    },
    propertyAnimator: {
      tracks: [
        trackOf('positionY', [
          [0, 1640],
          [3.5, 1600],
        ]),
        trackOf('rotation', [
          [0, -0.08],
          [3.5, 0.04],
        ]),
      ],
    },
    animationController: {
      animationInDuration: 0.5,
      animationDataIn: { name: 'Fade in', propertyAnimations: [fadeIn] },
    },
  }
}

/**
 * Starts at 9.6, just after the second transition has ended at 9.5.
 */
function starFrameOf({ staticUrlOf }: Material): object {
  return {
    id: 'star',
    type: 'FrameClip',
    ...spanOf(9.6, RECAP_SECONDS),
    shapeType: 'star',
    mediaUrl: staticUrlOf('textures/peach-swirl.webp'),
    frameWidth: 340,
    frameHeight: 340,
    style: {
      ...boxOf([340, 340], [860, 300]),
      rotation: 0.2,
      borderWidth: 8,
      borderColor: 0xffffff,
    },
  }
}

function placeBadgeOf({ staticUrlOf }: Material) {
  // Fits between the transitions, which end at 5.3 and begin again at 8.5. Plate, text and group
  // share this span, and the link is stored both ways: members carry the group's id, and the group
  // lists its members' ids.
  const span = spanOf(5.4, 8.5)
  const member = { ...span, customData: pairsOf({ groupId: 'badge' }) }
  return {
    plate: {
      id: 'badge-plate',
      type: 'CustomLottieClip',
      ...member,
      dataUrl: staticUrlOf('older-editor/place-badge.json'),
      style: boxOf([640, 140], [CENTRE, 987]),
    },
    text: {
      id: 'badge-text',
      type: 'CustomTextClip',
      ...member,
      text: 'Mirror Lake',
      style: {
        ...boxOf([440, 80], [CENTRE + 34, 987]),
        fontFamily: 'Poppins',
        fontWeight: '700',
        fontSize: 60,
        fill: SAND,
        align: 'center',
      },
    },
    group: {
      id: 'badge',
      type: 'CustomGroupClip',
      ...span,
      groupClips: ['badge-plate', 'badge-text'],
      currentPalette: paletteOf(BADGE_PALETTE_ID, [NAVY, SAND, CORAL]),
    },
  }
}

function captionsOf({ staticUrlOf }: Material): object[] {
  return Object.entries(CUTS).map(([videoClipId, cut]) => {
    const [from, to] = cut.source
    // Start and duration are in seconds but the subtitle offset is in milliseconds, so the lake
    // captions start at 5, last 8 / 2 = 4 and have the offset 5000. They sit at 1660, below the
    // lower cell that ends at 1461.25; the others sit at 1270, which keeps the morning ones above
    // the photo.
    return {
      id: `${videoClipId}-captions`,
      type: 'CaptionClip',
      startTime: cut.at,
      duration: (to - from) / ('speed' in cut ? cut.speed : 1),
      subtitlesUrl: staticUrlOf('older-editor/weekend-words.json'),
      // The words are timed from the start of the whole clip.
      subtitlesOffset: cut.at * 1_000,
      style: boxOf([860, 180], [CENTRE, videoClipId === 'lake' ? 1660 : 1270]),
      config: {
        maxLines: 2,
        maxWordsPerLine: 3,
        maxWidth: 76,
        baseStyle: {
          fontFamily: 'Archivo Black',
          fontSize: 68,
          fill: CREAM,
          stroke: NAVY,
          strokeThickness: 10,
          lineJoin: 'round',
          align: 'center',
        },
        activeWordStyle: { fill: SAND },
      },
      customData: pairsOf({ videoClipId }),
    }
  })
}

/**
 * Spans exactly the reach of the second transition, 8.5 to 9.5, and must move with it. The
 * transition's entry in the document's custom data names this clip, and this clip names the
 * transition.
 */
function ribbonsOf({ staticUrlOf }: Material): object {
  return {
    id: 'ribbons',
    type: 'CustomLottieClip',
    ...spanOf(8.5, 9.5),
    dataUrl: staticUrlOf('older-editor/ribbon-sweep.json'),
    style: boxOf([DISPLAY.width, DISPLAY.height], [CENTRE, DISPLAY.height / 2]),
    customData: pairsOf({ isTransitionOverlayClip: true, transitionInstanceId: 'to-evening' }),
  }
}
