using System.Numerics;
using System.Runtime.CompilerServices;
using NativeVector = nkast.Aether.Physics2D.Common.Vector2;

namespace Vornak.Engine.Physics;

/// <summary>The solver has vectors of its own with the same layout.</summary>
static class NativeVectors
{
    public static Vector2 ToNumerics(this NativeVector v) => Unsafe.BitCast<NativeVector, Vector2>(v);
    public static NativeVector ToNative(this Vector2 v) => Unsafe.BitCast<Vector2, NativeVector>(v);
}
