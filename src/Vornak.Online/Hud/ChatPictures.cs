using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>The small pictures that players can write between colons. They lie side by side on one sheet.</summary>
static class ChatPictures
{
    const int Size = 64;

    public static void Add()
    {
        if (EmbeddedResources.Read("VornakMultiplayer.Assets.emoji.png") is not { } png) return;
        Pixels sheet = Pixels.FromPng(png);
        for (int i = 0; i < ChatText.Pictures.Length; i++)
        {
            Pixels cell = new(Size, Size);
            for (int x = 0; x < Size; x++)
                for (int y = 0; y < Size; y++) cell[x, y] = sheet[i * Size + x, y];
            TextPictures.Add(ChatText.Pictures[i], new("chat/" + ChatText.Pictures[i], cell, new(0.5f)));
        }
    }
}
