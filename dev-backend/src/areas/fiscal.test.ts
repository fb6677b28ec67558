import assert from 'node:assert/strict';
import { test } from 'node:test';
import { signUp } from '../testing';

test('keys never come back, and the next key takes over at its first webhook', async () => {
  const owner = await signUp();
  const [{ id: legalEntityId }] = (await owner.get('/companies/legal-entities')).body;
  const register = { provider: 'atol', providerCompanyRef: 'shop' };
  const created = await owner.post('/fiscal/connections', {
    ...register,
    legalEntityId,
    activeKey: 'old-secret',
  });
  await owner.post(`/fiscal/connections/${created.body.id}/rotate-key`, { nextKey: 'new-secret' });
  const listed = await owner.get('/fiscal/connections');
  assert.doesNotMatch(JSON.stringify([created.body, listed.body]), /secret|hash/i);

  const reasons = [];
  for (const key of ['old-secret', 'new-secret', 'old-secret']) {
    const entry = await owner.post('/dev/incoming-receipt', { ...register, key, amount: '100' });
    reasons.push(entry.body.reasonCode);
  }
  assert.deepEqual(reasons, [null, null, 'invalid_signature']);
  assert.equal((await owner.get('/fiscal/receipts')).body.length, 2);
});
