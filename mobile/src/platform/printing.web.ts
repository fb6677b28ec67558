import type * as phone from './printing';

// print() returns when its dialog is closed.
const PRINT = `<script>
  onload = () => {
    print();
    parent.postMessage('printed', '*');
  };
</script>`;

export const printHtml: typeof phone.printHtml = (html) =>
  new Promise((resolve) => {
    const frame = document.createElement('iframe');
    frame.setAttribute('sandbox', 'allow-scripts allow-modals');
    frame.style.cssText = 'position:fixed;width:0;height:0;border:0';
    frame.srcdoc = html + PRINT;
    const onMessage = ({ source }: MessageEvent) => {
      if (source !== frame.contentWindow) return;
      removeEventListener('message', onMessage);
      frame.remove();
      resolve();
    };
    addEventListener('message', onMessage);
    document.body.append(frame);
  });
