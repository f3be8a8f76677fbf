/*
 * Holds the fragment shaders that fill the quad with a paint or cut a picture to a box with
 * rounded corners and an optional stroke. Both take their paint, flat or gradient, from one shared
 * piece of GLSL that works in the units of the box. Paint arrives as straight colour and is
 * multiplied by alpha before it is written or mixed in.
 */
import { FRAGMENT_HEAD, MASK_ALPHA, WINDOWED_SOURCE } from './quad-sources.ts'

/**
 * Sets the length of both stop arrays, which GLSL needs as a constant; u_paintStopCount must not
 * exceed it.
 */
export const MOST_PAINT_STOPS = 16

/** Gives straight colour at a point measured from the top-left corner of the painted box. */
const PAINT_AT = `
uniform int u_paintKind;
uniform vec4 u_paintColor;
uniform vec2 u_paintFrom;
uniform vec2 u_paintTo;
uniform int u_paintStopCount;
uniform float u_paintOffsets[${MOST_PAINT_STOPS}];
uniform vec4 u_paintStops[${MOST_PAINT_STOPS}];

vec4 paintAt(vec2 point) {
  if (u_paintKind == 0) return u_paintColor;
  vec2 axis = u_paintTo - u_paintFrom;
  float t = u_paintKind == 1
    ? dot(point - u_paintFrom, axis) / dot(axis, axis)
    : distance(point, u_paintFrom) / u_paintTo.x;
  vec4 colour = u_paintStops[0];
  for (int stop = 1; stop < u_paintStopCount; stop++) {
    float below = u_paintOffsets[stop - 1];
    float above = u_paintOffsets[stop];
    if (t < above) {
      if (t > below) colour = mix(colour, u_paintStops[stop], (t - below) / (above - below));
      break;
    }
    colour = u_paintStops[stop];
  }
  return colour;
}
`

/**
 * Kind 1 projects the point onto the axis: from (0, 0) to (100, 0), a point at x 25 gives t =
 * 0.25. Other gradients divide the distance by u_paintTo.x, the radius. Before the first stop and
 * after the last their colours carry on, and two stops at one offset make a hard edge without a
 * division by zero. A mirrored quad has a negative size, hence the abs.
 */
export const PAINT_FRAGMENT = `${FRAGMENT_HEAD}${PAINT_AT}${MASK_ALPHA}
uniform float u_masked;
uniform float u_opacity;
uniform vec2 u_size;

void main() {
  vec4 paint = paintAt(v_uv * abs(u_size));
  float mask = u_masked > 0.5 ? maskAlpha() : 1.0;
  outColor = vec4(paint.rgb * paint.a, paint.a) * u_opacity * mask;
}
`

/**
 * coverage turns a point's depth inside the rounded box into 0 to 1 across one pixel, with 0.5 on
 * the edge. The stroke is what lies outside the box shrunk by the thickness: for size 100 and
 * thickness 10, a point 4 from the left edge has depth 40 - 46 = -6, so coverage 0 and full
 * stroke. Dashes count along the nearer edge: at style 2 and thickness 2 they run for 8 units and
 * pause for 3.
 */
export const CLIP_GEOMETRY_FRAGMENT = `${FRAGMENT_HEAD}${WINDOWED_SOURCE}${PAINT_AT}
uniform float u_opacity;
uniform vec2 u_size;
uniform vec4 u_radiiX;
uniform vec4 u_radiiY;
uniform vec2 u_maskAxes;
uniform float u_thickness;
uniform float u_style;

const float TINY = 0.000001;

float ofQuadrant(vec4 corners, vec2 fromCentre) {
  if (fromCentre.y < 0.0) return fromCentre.x < 0.0 ? corners.x : corners.y;
  return fromCentre.x < 0.0 ? corners.w : corners.z;
}

float coverage(vec2 fromCentre, vec2 size, float inset, float pixel) {
  vec2 extent = max(size - 2.0 * inset, 0.0) / 2.0;
  if (min(extent.x, extent.y) == 0.0) return 0.0;
  vec2 corner = vec2(ofQuadrant(u_radiiX, fromCentre), ofQuadrant(u_radiiY, fromCentre));
  vec2 radius = min(max(corner - inset, 0.0), extent);
  float smaller = min(radius.x, radius.y);
  // The edges of an upright clip stay hard: neighbours must leave no seam.
  if (inset == 0.0 && smaller < TINY) return 1.0;
  vec2 room = extent - abs(fromCentre);
  vec2 pastCurve = radius - room;
  bool isInCorner = smaller >= TINY && min(pastCurve.x, pastCurve.y) > 0.0;
  float depth = isInCorner ? (1.0 - length(pastCurve / radius)) * smaller : min(room.x, room.y);
  return clamp(depth / pixel + 0.5, 0.0, 1.0);
}

bool isOnDash(vec2 point, vec2 size) {
  if (u_style < 1.5) return true;
  vec2 edges = min(point, size - point);
  float along = edges.x < edges.y ? point.y : point.x;
  float unit = max(u_thickness, 1.0);
  float dash = u_style < 2.5 ? 4.0 : u_style < 3.5 ? 2.0 : 0.5;
  return mod(along, (dash + 1.5) * unit) < dash * unit;
}

void main() {
  vec4 colour = windowedSource();
  vec2 size = abs(u_size);
  vec2 point = v_uv * size;
  // Corners stay where they are shown when the picture is mirrored, and the stroke follows them.
  vec2 fromCentre = (point - size / 2.0) * u_maskAxes;
  vec2 across = dFdx(point);
  float pixel = (length(across) + length(dFdy(point))) / 2.0;
  bool isAslant = abs(across.x * across.y) > 0.0005 * dot(across, across);
  bool hasStroke = u_style >= 0.5 && u_thickness >= 0.001;
  if (hasStroke && isOnDash(point, size)) {
    vec4 paint = paintAt(point);
    float stroke = 1.0 - coverage(fromCentre, size, u_thickness, pixel);
    colour.rgb = mix(colour.rgb, paint.rgb * colour.a, colour.a * paint.a * stroke);
  }
  // Nothing is drawn outside of the quad, so the edges of a turned one fade within it.
  float fade = isAslant ? pixel / 2.0 : 0.0;
  outColor = colour * u_opacity * coverage(fromCentre, size, fade, pixel);
}
`
