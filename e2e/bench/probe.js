// Runs inside the page from its first moment on. All times are those of the page's own clock, which
// begins with the navigation.

/** @typedef {{ text: string, within?: string }} Wanted */

{
  /** @param {Element} element */
  const isVisible = (element) => element.checkVisibility({ visibilityProperty: true });

  /** @param {Wanted} wanted */
  const isShown = ({ text, within = 'body' }) => {
    for (const part of document.querySelectorAll(within)) {
      const texts = document.createTreeWalker(part, NodeFilter.SHOW_TEXT);
      while (texts.nextNode()) {
        const { nodeValue, parentElement } = texts.currentNode;
        if (nodeValue?.includes(text) && parentElement && isVisible(parentElement)) return true;
      }
    }
    return false;
  };

  const frame = () => new Promise(requestAnimationFrame);

  /**
   * The time at which the current frame is painted; for use at its beginning. Goes ahead of
   * what the page has put off until then.
   */
  const paintTime = () =>
    scheduler.postTask(() => performance.now(), { priority: 'user-blocking' });

  /**
   * Loading a module's code changes only the head, which the user doesn't see.
   * @param {MutationRecord} change
   */
  const canBeSeen = ({ target }) => !document.head?.contains(target);

  let lastChange = 0;
  const changes = new MutationObserver((records) => {
    if (records.some(canBeSeen)) lastChange = performance.now();
  });
  changes.observe(document, {
    subtree: true,
    childList: true,
    characterData: true,
    attributes: true,
  });

  /** @param {Wanted} wanted */
  const painted = async (wanted) => {
    for (let looked = -1; ; ) {
      await frame();
      if (looked >= lastChange) continue;
      looked = performance.now();
      if (isShown(wanted)) return paintTime();
    }
  };

  /** The time of the last change before a pause long enough for any response to have arrived. */
  const settled = async () => {
    await new Promise((resolve) => setTimeout(resolve, 500));
    await window.bench.quiet(1_000);
    return lastChange;
  };

  /** @param {string} type */
  const next = (type) =>
    new Promise((resolve) => addEventListener(type, resolve, { capture: true, once: true }));

  /** @type {Promise<{ from: number, to: number }>} */
  let span = new Promise(() => {});

  window.bench = {
    /** From the navigation to the first frame with what is wanted. */
    watchStart(wanted) {
      span = painted(wanted).then((to) => ({ from: 0, to }));
    },
    /** From the next touch to the first frame with what is wanted. */
    watchTap(wanted) {
      span = next('pointerdown').then(async ({ timeStamp: from }) => ({
        from,
        to: await (wanted === 'settled' ? settled() : painted(wanted)),
      }));
    },
    /** From the next key to the frame after all that its text has set off. */
    watchKey() {
      span = next('keydown').then(async ({ timeStamp: from }) => {
        await next('input');
        await frame();
        return { from, to: await paintTime() };
      });
    },
    measured: () => span,

    /** Resolves when nothing has changed for a while: what was measured last is over. */
    async quiet(ms) {
      do await new Promise((resolve) => setTimeout(resolve, ms / 4));
      while (performance.now() - lastChange < ms);
    },

    /** Counts the frames until `stop`, and those in which the middle of the screen has no rows. */
    countFrames() {
      const [x, y] = [innerWidth / 2, innerHeight / 2];
      const start = performance.now();
      let [frames, looked, empty, isOn] = [0, 0, 0, true];
      const count = () => {
        if (!isOn) return;
        frames += 1;
        // Not at each: to look costs a frame time of its own.
        if (frames % 15 === 0) {
          looked += 1;
          // Rows that are not rendered yet leave one high gap.
          const height = document.elementFromPoint(x, y)?.getBoundingClientRect().height ?? 0;
          if (height > innerHeight) empty += 1;
        }
        requestAnimationFrame(count);
      };
      requestAnimationFrame(count);
      return () => {
        isOn = false;
        return {
          perSecond: (frames * 1000) / (performance.now() - start),
          empty: empty / Math.max(1, looked),
        };
      };
    },
  };
}
