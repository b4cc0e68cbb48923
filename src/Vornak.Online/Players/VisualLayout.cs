using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>
/// What can be seen of a body, by its place in the hierarchy, which is the same for all copies of a character: 0/3/1 is the second child
/// of the fourth child of the first one, and 0/3/1#0 the first picture on it. It is looked up anew each second.
/// </summary>
sealed class VisualLayout
{
    const double Lifetime = 1;

    readonly Transform root;
    readonly double nextValidation = Time.UnscaledNow + Lifetime;

    public readonly (string Path, SpriteRenderer Renderer)[] Renderers;
    public readonly (string Path, PointLight Light)[] Lights;
    public readonly FacialExpression[] Faces;
    public readonly Dictionary<string, SpriteRenderer> RenderersByPath = [];
    public readonly Dictionary<string, PointLight> LightsByPath = [];

    VisualLayout(Transform root)
    {
        this.root = root;
        Renderers = [.. root.Owner.GetAllInChildren<SpriteRenderer>(includeInactive: true).Select(r => (RendererPath(root, r), r))];
        Lights = [.. root.Owner.GetAllInChildren<PointLight>(includeInactive: true).Select(l => (HierarchyPath(root, l.Transform), l))];
        Faces = root.Owner.GetAllInChildren<FacialExpression>(includeInactive: true);
        foreach ((string path, SpriteRenderer renderer) in Renderers) RenderersByPath[path] = renderer;
        foreach ((string path, PointLight light) in Lights) LightsByPath[path] = light;
    }

    /// <summary>The current one as long as it holds.</summary>
    public static VisualLayout Get(VisualLayout? current, Transform root) =>
        current != null && current.root == root && Time.UnscaledNow < current.nextValidation ? current : new(root);

    public static string HierarchyPath(Transform root, Transform node) =>
        node == root || node.Parent is not { } parent ? ""
        : parent == root ? $"{node.SiblingIndex}"
        : $"{HierarchyPath(root, parent)}/{node.SiblingIndex}";

    static string RendererPath(Transform root, SpriteRenderer renderer) =>
        $"{HierarchyPath(root, renderer.Transform)}#{renderer.Owner.Components.OfType<SpriteRenderer>().TakeWhile(other => other != renderer).Count()}";

    // ---- Faces ----

    /// <summary>From 1 on; 0 stands for any other picture.</summary>
    static Sprite?[] FacesOf(FacialExpression face) =>
        [face.normalFace, face.worriedFace, face.deadFace, face.halfClosedFace, face.sadFace, face.alertFace, face.fightFace, face.specialSprite];

    public static byte FacialExpressionState(FacialExpression face) =>
        face.head?.Sprite is { } shown ? (byte)(Array.IndexOf(FacesOf(face), shown) + 1) : (byte)0;

    public static Sprite? FacialExpressionSprite(FacialExpression face, byte code) => FacesOf(face).ElementAtOrDefault(code - 1);
}
