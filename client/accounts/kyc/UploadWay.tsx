/*
 * Collects gender, birth date and four pictures and sends them with the Aadhaar and PAN numbers as
 * one multipart form. The fields hold no state here: they read the shared draft and report through
 * change, each picture being merged into a copy of the others. The button stays disabled until the
 * box is ticked, the numbers have their full length and gender and date are filled; missing
 * pictures are reported on submit instead. The whole submission goes through run, which receives
 * whatever it throws.
 */
import { LARGEST_KYC_PICTURE } from '../../../contract/kyc.ts';
import { GENDERS } from '../../../contract/pan-offline.ts';
import { uploadApi } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { DateField } from '../../kit/DateField.tsx';
import { yearsAgo } from '../../kit/dates.ts';
import { FileField } from '../../kit/FileField.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { fittedPhoto } from '../../kit/smaller-picture.ts';
import { hasNumbers, type Way } from './draft.ts';

const PICTURES = [
  ['aadhaar_image', 'Aadhaar front'],
  ['aadhaar_back', 'Aadhaar back'],
  ['pan_image', 'PAN card'],
  ['selfie_image', 'Selfie'],
] as const;

/** Four pictures for the office. */
export function UploadWay({ draft, change, busy, run, onDone }: Way) {
  const { aadhaar, pan, dob, gender, agreed, files } = draft;

  async function submit() {
    // This must come before the loop below, whose non-null assertion relies on each of the four
    // files being there.
    if (PICTURES.some(([key]) => !files[key])) throw new Error('Please choose all four pictures.');
    const form = new FormData();
    // The consent flag can be a constant because the button cannot be pressed while the box is
    // unticked.
    for (const [name, text] of Object.entries({ aadhaar, pan, dob, gender, iagree: '1' }))
      form.set(name, text);
    // Pictures are fitted one after another, and the first that is still too large ends the
    // submission with its label, before anything has been uploaded.
    for (const [key, label] of PICTURES) {
      const file = await fittedPhoto(files[key]!, LARGEST_KYC_PICTURE);
      // Sending it would cost minutes on a slow line, and one of five tries in the hour.
      if (file.size > LARGEST_KYC_PICTURE) throw new Error(`${label}: File size exceeds limit.`);
      form.set(key, file);
    }
    // The success message waits for the upload: if it rejects, onDone is not reached.
    await uploadApi('kyc', 'upload', form);
    await onDone('KYC submitted for review.');
  }

  return (
    <>
      <div className="grid grid-cols-1 gap-4 wide:grid-cols-2">
        <SelectField
          label="Gender (as on Aadhaar)"
          placeholder="Select"
          options={GENDERS}
          value={gender}
          onChange={(chosen) => change({ gender: chosen })}
        />
        <DateField
          label="Date of birth (as on Aadhaar)"
          max={yearsAgo(18)}
          value={dob}
          onChange={(day) => change({ dob: day })}
        />
        {PICTURES.map(([key, label]) => (
          <FileField
            key={key}
            label={label}
            accept="image/png,image/jpeg"
            prompt="PNG or JPG, up to 2 MB"
            file={files[key] ?? null}
            onChange={(file) => file && change({ files: { ...files, [key]: file } })}
          />
        ))}
      </div>
      <Checkbox
        label="I confirm the documents are mine and clearly readable."
        checked={agreed}
        onChange={(ticked) => change({ agreed: ticked })}
      />
      <Button
        size="large"
        busy={busy}
        disabled={!(agreed && hasNumbers(draft) && dob && gender)}
        onClick={() => run(submit)}
      >
        Submit for review
      </Button>
    </>
  );
}
