using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>For what cannot be undone: the button of the same object asks at the first click, and only another one soon after it counts.</summary>
public sealed class SecondClick : Component
{
    const float Patience = 3;

    string caption = "";
    float timeLeft;

    public TextGraphic? Label { get; set; }
    public string Question { get; set; } = "Sure?";
    public Signal<Button> Confirmed { get; set; } = new();

    protected internal override void Started() => Get<Button>()!.Clicked.Add(Click);

    void Click(Button button)
    {
        if (timeLeft > 0)
        {
            StopAsking();
            Confirmed.Raise(button, this);
            return;
        }
        timeLeft = Patience;
        caption = Label!.Text;
        Label.Text = Question;
    }

    protected internal override void Frame()
    {
        if (timeLeft > 0 && (timeLeft -= Time.UnscaledDelta) <= 0) StopAsking();
    }

    void StopAsking()
    {
        timeLeft = 0;
        Label!.Text = caption;
    }
}
