import { standardSchemaResolver } from '@hookform/resolvers/standard-schema';
import { createFormControl, type FieldValues } from 'react-hook-form';
import * as v from 'valibot';
import { describe, expect, it, vi } from 'vitest';
import { createFormSubmission, type SubmitHandler } from './formSubmission';

describe('form submission', () => {
  const schema = v.object({ name: v.pipe(v.string(), v.nonEmpty('empty')) });

  function openForm(name: string) {
    const form = createFormControl<FieldValues>({
      defaultValues: { name, icon: 'sofa' },
      mode: 'all',
      resolver: standardSchemaResolver(schema, undefined, { raw: true }),
    });
    const permit = { current: false };
    return { form, permit, submission: createFormSubmission(form, permit) };
  }

  it('sends one of two presses, with the fields that have no rule', async () => {
    const { submission } = openForm('Hall');
    const onSubmit = vi.fn<SubmitHandler>();
    await Promise.all([submission.submit(onSubmit), submission.submit(onSubmit)]);
    expect(onSubmit.mock.calls.map(([values]) => values)).toEqual([{ name: 'Hall', icon: 'sofa' }]);
    expect(submission.state.getSnapshot().submitting).toBe(false);
  });

  it('sends nothing while a value is wrong, and lets the errors show', async () => {
    const { submission } = openForm('');
    const onSubmit = vi.fn<SubmitHandler>();
    await submission.submit(onSubmit);
    expect(onSubmit).not.toHaveBeenCalled();
    expect(submission.state.getSnapshot()).toMatchObject({ attempted: true, submitting: false });
  });

  it('says so when the screen’s handler throws, and can be sent again', async () => {
    const { submission } = openForm('Hall');
    const failing = submission.submit(() => Promise.reject(new Error('no id')));
    await expect(failing).rejects.toThrow('no id');
    expect(submission.state.getSnapshot()).toMatchObject({ failed: true, submitting: false });
    await submission.submit(() => undefined);
    expect(submission.state.getSnapshot().failed).toBe(false);
  });

  it('lets the screen be left before the saved form is drawn anew', async () => {
    const { form, permit, submission } = openForm('Hall');
    form.setValue('name', 'Attic');
    await submission.submit((_, { markSubmitSucceeded }) => {
      const permitted: boolean[] = [];
      form.subscribe({
        formState: { isDirty: true },
        callback: () => permitted.push(permit.current),
      });
      markSubmitSucceeded();
      expect(permitted[0]).toBe(true);
    });
    expect(permit.current).toBe(true);
    expect(form.getValues('name')).toBe('Attic');
    expect(form.control._getDirty()).toBe(false);
    expect(submission.state.getSnapshot().attempted).toBe(false);
  });
});
