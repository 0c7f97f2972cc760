using Hollin;
using Loam.ECS;

namespace Orrery.Console;

// All arms start horizontally, and fall as far as their joints let them.
public sealed partial class PhysicsScene
{
    const int armsPerRow = 5;
    const float armLength = 3f;

    static readonly PhysicsJoint[][] arms = CreateArms();

    static PhysicsJoint[][] CreateArms()
    {
        BodyFrame away = new() { axis = float3.forward, perpendicularAxis = float3.up },
            down = new() { axis = -float3.up, perpendicularAxis = float3.forward },
            sideways = new() { axis = float3.right, perpendicularAxis = float3.up };
        return
        [
            [PhysicsJoint.CreateBallAndSocket(away, EndOfArm(away))],
            [PhysicsJoint.CreateFixed(away, EndOfArm(away))],
            [PhysicsJoint.CreateHinge(away, EndOfArm(away))],
            [PhysicsJoint.CreateLimitedHinge(away, EndOfArm(away), -30f, 30f)],
            [PhysicsJoint.CreateLimitedDistance(away, EndOfArm(away), 0f, 1f)],
            [PhysicsJoint.CreatePrismatic(down, EndOfArm(down), 0f, 2f)],
            [PhysicsJoint.CreateRagdollPrimaryCone(sideways, EndOfArm(sideways), 45f, -10f, 10f)],
            [
                PhysicsJoint.CreateRagdollPrimaryCone(sideways, EndOfArm(sideways), 80f, -10f, 10f),
                PhysicsJoint.CreateRagdollPerpendicularCone(sideways, EndOfArm(sideways), 70f, 110f),
            ],
            // Slides down a little, and rotates freely.
            [
                PhysicsJoint.CreateCustom(
                    down,
                    EndOfArm(down),
                    JointConstraint.Offset(JointAxes.All & ~JointAxes.Axis),
                    JointConstraint.Offset(JointAxes.Axis, 0f, 1f)
                ),
            ],
            // Only rotates about the vertical axis.
            [PhysicsJoint.CreateLimitedDegreeOfFreedom(down, EndOfArm(down), JointAxes.All, JointAxes.All & ~JointAxes.Axis)],
        ];

        static BodyFrame EndOfArm(BodyFrame frame) => frame with { position = new float3(-armLength * 0.5f, 0f, 0f) };
    }

    /// <summary>Beside the panel and behind all other bodies.</summary>
    static float3 GetArmPosition(int i) => new(i % armsPerRow * 9f - 13f, 25f - i / armsPerRow * 6f, 6f);

    static void ShowJointNames()
    {
        for (int i = 0; i < arms.Length; i++)
            new Sceneprop("Name") { position = GetArmPosition(i) + new float3(armLength * 0.5f, 1.2f, 0f) }.Add<TextRenderer>(text =>
                (text.text, text.style, text.isSizedForScreen) = ($"{arms[i][^1].type}", ExhibitsScene.title, true)
            );
    }

    void AddArms()
    {
        for (int i = 0; i < arms.Length; i++)
        {
            var position = GetArmPosition(i);
            var peg = AddBody(box, position, new float3(0.6f));
            var arm = AddBody(box, position + new float3(armLength * 0.5f, 0f, 0f), new float3(armLength, 0.3f, 0.3f), mass: 1f);
            arm.Set(new PhysicsDamping { Linear = 0.5f, Angular = 0.5f });
            foreach (var joint in arms[i])
                Join(peg, arm, joint);
        }
    }
}
