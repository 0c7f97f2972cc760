namespace Hollin.Tests;

public sealed class AnimatorTests
{
    const string chest = """
        {
          "bools": { "shaking": false }, "floats": { "time": 0.25 }, "triggers": ["open"],
          "states": [
            { "name": "Closed", "loop": true, "curves": { "lid": [[0, 0]] } },
            { "name": "Shaking", "loop": true, "seconds": 2, "curves": { "lid": [[0, 0], [1, 10]] } },
            { "name": "Opening", "curves": { "lid": [[0, 20], [1, 90]] } },
            { "name": "Opened", "timeFrom": "time", "curves": { "lid": [[0, 90], [1, 100]] } },
          ],
          "transitions": [
            { "to": "Opening", "when": [{ "parameter": "open" }] },
            { "from": "Closed", "to": "Shaking", "seconds": 1, "when": [{ "parameter": "shaking" }] },
            { "from": "Opening", "to": "Opened", "after": 1 },
          ],
        }
        """;

    [Fact]
    public void ParametersLeadThroughTheStates()
    {
        using var content = new ContentFixture(("chest.json", chest));
        var entered = new List<string>();
        var animator = new Animator();
        animator.StateEntered += entered.Add;
        animator.config = content.assets.Load<AnimatorConfig>("chest", this);
        animator.SetBool("shaking", true);
        animator.SetBool("unknown", true);
        animator.Advance(0.1f);
        animator.Advance(0.5f);
        Assert.True(animator.isInTransition);
        // Half way from 0 to a quarter of 10.
        Assert.Equal(1.25f, animator.Sample("lid"), 4);
        animator.SetTrigger("open");
        animator.Advance(0f);
        Assert.False(animator.GetBool("open"));
        Assert.Equal(("Opening", 0f, 20f), (animator.stateName, animator.normalizedTime, animator.Sample("lid")));
        animator.Advance(3f);
        animator.Advance(0f);
        Assert.Equal(92.5f, animator.Sample("lid"));
        animator.speed = 0;
        animator.Play("Shaking", 0.5f);
        animator.Advance(1f);
        Assert.Equal((5f, 7f), (animator.Sample("lid"), animator.Sample("other", 7f)));
        Assert.Equal(["Closed", "Shaking", "Opening", "Opened", "Shaking"], entered);
    }
}
