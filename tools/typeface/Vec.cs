/*
 * Plane vector arithmetic for drawing and tracing; with Y pointing up, Left and a positive Cross
 * mean counterclockwise.
 */
namespace Vornak.Tools.Typeface;

readonly record struct Vec(double X, double Y)
{
    public static Vec operator +(Vec a, Vec b) => new(a.X + b.X, a.Y + b.Y);
    public static Vec operator -(Vec a, Vec b) => new(a.X - b.X, a.Y - b.Y);
    public static Vec operator *(Vec a, double f) => new(a.X * f, a.Y * f);
    public double Length => Math.Sqrt(X * X + Y * Y);
    /// <summary>
    /// A vector of almost no length gives (1, 0) instead of dividing by zero.
    /// </summary>
    public Vec Unit => Length < 1e-9 ? new Vec(1, 0) : this * (1 / Length);
    public Vec Left => new(-Y, X);
    public static double Cross(Vec a, Vec b) => a.X * b.Y - a.Y * b.X;
    public static double Dot(Vec a, Vec b) => a.X * b.X + a.Y * b.Y;
}
