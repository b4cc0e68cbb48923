using System.Numerics;
using Vornak.Engine.Input;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Input;

namespace Vornak.Tests;

sealed partial class FreshWorldAttribute
{
    static partial void Launch()
    {
        Device.IsMobile = false;
        Startup.BeforeFirstScene();
        QVInput.ReleaseAll();
        // What was released blocks the mouse for a moment, whoever came back to life is protected for one, and a touch keeps the aim until the
        // mouse is moved.
        Time.UnscaledNow += 2;
        foreach (Vector2 place in (Vector2[])[Vector2.One, Vector2.Zero])
        {
            ScriptedInput.Point(place);
            InputDevices.Sample();
            QVInput.GiveAimBackToMouse();
        }
    }
}
