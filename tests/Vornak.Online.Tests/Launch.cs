namespace Vornak.Tests;

sealed partial class FreshWorldAttribute
{
    static partial void Launch() => Startup.BeforeFirstScene();
}
