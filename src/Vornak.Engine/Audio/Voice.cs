namespace Vornak.Engine.Audio;

enum OrderKind { Play, Stop, Seek, Follow }

/// <summary>What the game asks of the mixer; carried out between two blocks.</summary>
/// <param name="Place">A frame of the clip, or for a start the frame of the mixer's clock, 0 for at once.</param>
readonly record struct Order(OrderKind Kind, Voice Voice, long Place = 0, AudioClip? Clip = null, Voice? Other = null);

/// <summary>
/// One clip on its way through the mixer. The game writes the settings at any time and gives orders; position and end
/// belong to the mixer. Until an order is carried out, the game sees what it asked for. Between two frames of the clip it
/// plays a curve through four of them (cubic interpolation).
/// </summary>
sealed class Voice
{
    const long One = 1L << 32;
    const float Inaudible = 1e-5f;

    // ---- Settings ----

    public volatile AudioGroup Group = AudioMixer.Default;
    public volatile float Left = 1, Right = 1, Pitch = 1;
    public volatile bool Loops, IsPaused, PlaysThroughPause;

    // ---- The game's side ----

    int given;
    volatile int done;
    bool expectedPlaying;
    long expectedPosition;

    public bool IsPlaying => done == given ? isPlaying : expectedPlaying;

    /// <summary>In frames of the clip.</summary>
    public int Position => (int)((done == given ? Volatile.Read(ref position) : expectedPosition) / One);

    public void Play(AudioClip started, long clockFrame = 0) => Give(true, 0, new(OrderKind.Play, this, clockFrame, started));
    public void Stop() => Give(false, 0, new(OrderKind.Stop, this));
    public void Seek(int frame) => Give(IsPlaying, frame * One, new(OrderKind.Seek, this, frame));

    /// <summary>Goes on from where the other one is, to the fraction of a sample.</summary>
    public void Follow(Voice other) => Give(IsPlaying, other.Position * One, new(OrderKind.Follow, this, Other: other));

    void Give(bool playing, long place, in Order order)
    {
        (expectedPlaying, expectedPosition) = (playing, place);
        given++;
        AudioMixer.Give(order);
    }

    // ---- The mixer's side ----

    AudioClip? clip;
    short[]? samples;

    /// <summary>Frames of the clip in 32.32 fixed point.</summary>
    long position;
    long startsAt;
    float leftNow, rightNow;
    volatile bool isPlaying;
    bool hasBegun;

    /// <summary>The mixer has it in its list.</summary>
    public bool IsListed;

    public void CarryOut(in Order order, long clock)
    {
        switch (order.Kind)
        {
            case OrderKind.Play:
                FadeOut();
                clip = order.Clip;
                samples = null;
                hasBegun = false;
                isPlaying = true;
                startsAt = order.Place;
                // A start that is over by now has happened then.
                position = startsAt == 0 ? 0 : Math.Max(0, clock - startsAt) * Step(clip!);
                break;
            case OrderKind.Stop:
                FadeOut();
                End();
                break;
            case OrderKind.Seek when clip != null:
                FadeOut();
                position = order.Place * One;
                break;
            case OrderKind.Follow when clip != null && order.Other!.position != position:
                FadeOut();
                position = order.Other.position;
                break;
        }
        done++;
    }

    /// <summary>Adds the next block of the clip to the group's. False once the clip is over.</summary>
    public bool Mix(long clock)
    {
        if (!isPlaying) return false;
        int from = (int)Math.Clamp(startsAt - clock, 0, AudioMixer.BlockLength);
        bool isHeld = IsHeld;
        if (from == AudioMixer.BlockLength || isHeld && !hasBegun) return true;

        float volume = isHeld ? 0 : Group.PitchVolume;
        (float left, float right) = (Left * volume, Right * volume);
        // A clip starts at full volume, or it would lose its front. A loop begins in the middle of a wave and glides, like all changes.
        if (!hasBegun && !Loops) (leftNow, rightNow) = (left, right);
        long way = (AudioMixer.BlockLength - from) * Step(clip!);
        if (left + right + leftNow + rightNow < Inaudible)
        {
            hasBegun = true;
            return isHeld || Advance(way);
        }

        samples ??= clip!.Borrow();
        if (samples == null)
        {
            // Not decoded yet. What has a place in time keeps it, everything else starts a moment later.
            if (!hasBegun && startsAt == 0) return true;
            hasBegun = true;
            (leftNow, rightNow) = (0, 0);
            return Advance(way);
        }
        hasBegun = true;
        return Render(from, left, right);
    }

    /// <summary>Lets time pass without a sound. False once the clip is over.</summary>
    public bool Skip(long clock, long frames) =>
        isPlaying && (IsHeld || startsAt >= clock + frames || Advance((frames - Math.Max(0, startsAt - clock)) * Step(clip!)));

    bool IsHeld => IsPaused || AudioListener.IsPaused && !PlaysThroughPause;

    /// <summary>Frames of the clip for one of the mixer.</summary>
    long Step(AudioClip played) => (long)((double)Pitch * Group.Pitch * played.Rate / AudioMixer.Rate * One);

    /// <summary>The last frames of a clip that ends are left out, since the interpolation would look at its beginning.</summary>
    long EndOfClip => (Loops ? clip!.Samples : Math.Max(0, clip!.Samples - AudioClip.After)) * One;

    bool Advance(long way)
    {
        long end = EndOfClip, next = position + way;
        if (next >= end)
        {
            if (!Loops)
            {
                End();
                return false;
            }
            next %= end;
        }
        Volatile.Write(ref position, next);
        return true;
    }

    void End()
    {
        isPlaying = false;
        position = 0;
        clip = null;
        samples = null;
        leftNow = rightNow = 0;
    }

    /// <summary>What was heard until now goes within one block, so that no cut clicks.</summary>
    void FadeOut()
    {
        if (samples == null || leftNow + rightNow < Inaudible) return;
        Glide volumes = GlideTo(0, 0, AudioMixer.BlockLength);
        Add(Group, 0, FramesToEnd(AudioMixer.BlockLength), ref volumes);
    }

    bool Render(int from, float left, float right)
    {
        int frames = AudioMixer.BlockLength - from;
        Glide volumes = GlideTo(left, right, frames);
        while (true)
        {
            int count = FramesToEnd(frames);
            Add(Group, from, count, ref volumes);
            if (!Advance(count * Step(clip!))) return false;
            from += count;
            frames -= count;
            if (frames == 0) return true;
        }
    }

    /// <summary>Frames of the mixer until the clip is over or begins again.</summary>
    int FramesToEnd(int most)
    {
        long step = Step(clip!);
        return step == 0 ? most : (int)Math.Clamp((EndOfClip - position + step - 1) / step, 0, most);
    }

    Glide GlideTo(float left, float right, int frames)
    {
        const float Scale = 1f / 32768;
        Glide volumes = new(leftNow * Scale, rightNow * Scale, (left - leftNow) * Scale / frames, (right - rightNow) * Scale / frames);
        (leftNow, rightNow) = (left, right);
        return volumes;
    }

    void Add(AudioGroup group, int from, int frames, ref Glide volumes)
    {
        group.IsSounding = true;
        Span<float> block = group.Block.AsSpan(from * 2, frames * 2);
        if (clip!.Channels == 1) AddMono(block, samples, position, Step(clip), ref volumes);
        else AddStereo(block, samples, position, Step(clip), ref volumes);
    }

    record struct Glide(float Left, float Right, float LeftStep, float RightStep);

    static void AddMono(Span<float> block, ReadOnlySpan<short> samples, long position, long step, ref Glide volumes)
    {
        (float left, float right, float leftStep, float rightStep) = volumes;
        for (int i = 0; i + 1 < block.Length; i += 2)
        {
            ReadOnlySpan<short> near = samples.Slice((int)(position >> 32), 4);
            float sample = Between(near[0], near[1], near[2], near[3], (uint)position * (1f / One));
            block[i] += sample * left;
            block[i + 1] += sample * right;
            left += leftStep;
            right += rightStep;
            position += step;
        }
        (volumes.Left, volumes.Right) = (left, right);
    }

    static void AddStereo(Span<float> block, ReadOnlySpan<short> samples, long position, long step, ref Glide volumes)
    {
        (float left, float right, float leftStep, float rightStep) = volumes;
        for (int i = 0; i + 1 < block.Length; i += 2)
        {
            ReadOnlySpan<short> near = samples.Slice((int)(position >> 32) * 2, 8);
            float part = (uint)position * (1f / One);
            block[i] += Between(near[0], near[2], near[4], near[6], part) * left;
            block[i + 1] += Between(near[1], near[3], near[5], near[7], part) * right;
            left += leftStep;
            right += rightStep;
            position += step;
        }
        (volumes.Left, volumes.Right) = (left, right);
    }

    /// <summary>The curve through b and c that also heeds their neighbours: pitched sounds keep their brightness.</summary>
    static float Between(float a, float b, float c, float d, float part)
    {
        float slope = (c - a) * 0.5f;
        float bend = a - 2.5f * b + 2 * c - 0.5f * d;
        float turn = (d - a) * 0.5f + 1.5f * (b - c);
        return ((turn * part + bend) * part + slope) * part + b;
    }
}
