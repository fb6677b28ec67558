import { videoEmbedUrl } from './videoEmbedUrl';

it.each([
  ['https://youtu.be/abc/d?t=5#x', 'https://www.youtube.com/embed/abc/d'],
  ['https://youtu.be/', null],
  ['https://M.YouTube.com/watch?list=1&v=a%2Db', 'https://www.youtube.com/embed/a-b'],
  ['https://www.youtube.com/watch', null],
  ['https://rutube.ru/Video/0Af9/?r=1', 'https://rutube.ru/play/embed/0Af9'],
  ['https://rutube.ru/channel/1', null],
  ['https://vk.com/video-1_2', 'https://vk.com/video-1_2'],
  ['не ссылка', null],
  ['javascript:alert(1)', null],
  ['file:///data/user/0/tokens', null],
])('the player for %s is %s', (link, player) => expect(videoEmbedUrl(link)).toBe(player));
