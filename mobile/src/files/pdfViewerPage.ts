import renderer from './pdfRenderer.json';

/**
 * The page that renders a PDF, complete with its renderer. It may load nothing from anywhere. The
 * renderer parses in a worker of its own, so that a large file freezes neither the page nor the app.
 */
export const PDF_VIEWER_SHELL_HTML = `<!doctype html>
<html lang="ru">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=4, user-scalable=yes">
<meta http-equiv="Content-Security-Policy" content="default-src 'none'; script-src 'unsafe-inline' 'wasm-unsafe-eval' blob:; worker-src blob:; style-src 'unsafe-inline'; font-src blob: data:; img-src blob: data:">
<style>
  body { margin: 0; padding: 8px 0; background: #2b3440; }
  #status { margin: 40vh 24px 0; color: #dbe3ec; font: 15px/21px sans-serif; text-align: center; }
  canvas, img { display: block; margin: 0 auto 8px; max-width: 100%; background: #fff; }
</style>
</head>
<body>
<p id="status">Подготовка предпросмотра…</p>
<div id="pages"></div>
<script>
  // Every canvas keeps its pixels in memory: from this page on, pages turn into compressed images.
  const CANVAS_PAGES = 20;
  const note = document.getElementById('status');
  const pages = document.getElementById('pages');
  const post = (message) => ReactNativeWebView.postMessage(JSON.stringify(message));
  const textOf = (error) => String((error && error.message) || error);

  const bytesOf = (base64) => Uint8Array.from(atob(base64), (char) => char.charCodeAt(0));

  async function unpack(packed) {
    const stream = new Blob([bytesOf(packed)]).stream().pipeThrough(new DecompressionStream('gzip'));
    const script = await new Response(stream).blob();
    return URL.createObjectURL(new Blob([script], { type: 'text/javascript' }));
  }

  async function openPdf(data) {
    const pdfjs = await import(await unpack('${renderer.library}'));
    const worker = new Worker(await unpack('${renderer.worker}'));
    pdfjs.GlobalWorkerOptions.workerPort = worker;
    return new Promise((resolve, reject) => {
      worker.onerror = reject;
      pdfjs.getDocument({ data, isEvalSupported: false }).promise.then(resolve, reject);
    });
  }

  async function renderPage(page) {
    const dpr = devicePixelRatio || 1;
    const { width } = page.getViewport({ scale: 1 });
    const scale = Math.min(2.5 * dpr, ((innerWidth - 16) / width) * dpr);
    const viewport = page.getViewport({ scale });
    const canvas = document.createElement('canvas');
    canvas.width = viewport.width;
    canvas.height = viewport.height;
    canvas.style.width = viewport.width / dpr + 'px';
    pages.append(canvas);
    await page.render({ canvasContext: canvas.getContext('2d'), viewport }).promise;
    page.cleanup();
    return canvas;
  }

  function compress(canvas) {
    const image = new Image();
    image.style.width = canvas.style.width;
    // Not toBlob: it waits until the page has nothing to do, and the page is busy with rendering.
    image.src = canvas.toDataURL();
    canvas.replaceWith(image);
    canvas.width = canvas.height = 0;
  }

  let started = false;
  async function showPdf(base64) {
    if (started) return;
    started = true;
    try {
      const pdf = await openPdf(bytesOf(base64));
      note.hidden = true;
      for (let number = 1; number <= pdf.numPages; number++) {
        const canvas = await renderPage(await pdf.getPage(number));
        if (number > CANVAS_PAGES) compress(canvas);
      }
      post({ type: 'loaded', pages: pdf.numPages });
    } catch (error) {
      note.hidden = false;
      note.textContent = textOf(error);
      post({ type: 'error', message: textOf(error) });
    }
  }
</script>
</body>
</html>`;

/** The script that renders a file in the page. A second one in the same page does nothing. */
export const buildPdfRenderScript = (base64Pdf: string) => `showPdf(${JSON.stringify(base64Pdf)});`;
