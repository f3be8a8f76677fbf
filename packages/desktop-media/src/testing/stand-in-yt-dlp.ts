export type StandInVideo = {
  /** The file that every download gives. */
  mediaPath: string
  title: string
}

/**
 * A program that prints and writes what yt-dlp does, without a video site. The last part of the
 * link is the video's id and chooses the ending: "private", "robot" and "gone" fail, "broken" does
 * so half-way, "silent" says nothing of its file, "endless" goes on until it is stopped.
 */
export const standInYtDlp = ({ mediaPath, title }: StandInVideo): string => {
  const extension = mediaPath.slice(mediaPath.lastIndexOf('.') + 1)
  return `#!/bin/sh
while [ $# -gt 1 ]; do
  [ "$1" = --paths ] && folder=$2
  shift
done
id=\${1##*[=/]}
fail() {
  echo "ERROR: [site] $id: $1" >&2
  exit 1
}
case $id in
  private) fail "Private video. Sign in if you've been granted access to this video" ;;
  robot) fail "Sign in to confirm you're not a bot" ;;
  gone) fail "Video unavailable" ;;
esac
cat <<'END'
kavrix-title ${title}
END
mkdir -p "$folder"
touch "$folder/$id.${extension}.part"
[ "$id" = broken ] && exit 1
echo 'kavrix-progress 100 1000 NA 50.5 18 avc1.64001f'
[ "$id" = endless ] && sleep 600
echo 'kavrix-progress 300 NA 400.0 NA NA none'
printf 'kavrix-postprocess Merger started\\r'
cp '${mediaPath}' "$folder/$id.${extension}"
rm "$folder/$id.${extension}.part"
[ "$id" = silent ] && exit 0
printf 'kavrix-info {"id":"%s","filepath":"%s/%s.${extension}",' "$id" "$folder" "$id"
cat <<'END'
"title":${JSON.stringify(title)},"duration":1,"uploader":null}
END
`
}
