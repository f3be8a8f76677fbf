/** What the browser shows after Google sent it back, whatever the outcome. */
export const CALLBACK_PAGE = `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8">
    <meta name="viewport" content="width=device-width">
    <title>Kavrix</title>
    <style>
      :root { color-scheme: light dark }
      body {
        min-height: 100vh;
        margin: 0;
        display: grid;
        place-content: center;
        gap: 8px;
        text-align: center;
        font-family: system-ui, sans-serif;
      }
      h1, p { margin: 0 }
      h1 { font-size: 22px }
      p { opacity: 0.7 }
    </style>
  </head>
  <body>
    <h1>You can go back to Kavrix</h1>
    <p lang="es">Ya puedes volver a Kavrix</p>
  </body>
</html>
`
