namespace Vornak.Weapons;

/// <summary>Shrinks a useless weapon out of the world.</summary>
public sealed class WepDestroyer : Component
{
    protected override void Frame()
    {
        // Mirrored weapons shrink towards zero too.
        float size = MathF.Abs(Transform.LocalScale.X) - 3 * Time.Delta;
        if (size > 0) Transform.LocalScale = new(MathF.CopySign(size, Transform.LocalScale.X), size);
        else Owner.Remove();
    }
}
