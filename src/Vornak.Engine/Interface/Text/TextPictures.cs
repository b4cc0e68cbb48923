using Vornak.Engine.Graphics;

namespace Vornak.Engine.Interface;

/// <summary>Small pictures among the letters of a text: &lt;sprite name="star"&gt; shows the one that was added as "star".</summary>
public static class TextPictures
{
    static readonly Dictionary<string, Sprite> named = [];

    public static void Add(string name, Sprite picture) => named[name] = picture;

    internal static Sprite? Find(string name) => named.GetValueOrDefault(name);
}
